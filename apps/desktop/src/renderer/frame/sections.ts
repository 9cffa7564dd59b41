import type { ComponentType } from 'react'
import type { IconName } from '../kit/icon-paths.ts'
import { PagesScreen } from './PagesScreen.tsx'

/** A screen of the signed-in frame, and how the side column names it. */
export type Section = {
  readonly id: string
  readonly name: string
  readonly icon: IconName
  readonly Screen: ComponentType
}

type Group = readonly [Section, ...Section[]]

/** The side column's groups from top to bottom. The first screen is the one that the frame opens on. */
export const SECTIONS: readonly [Group, ...Group[]] = [
  [{ id: 'pages', name: 'Your Pages', icon: 'grid', Screen: PagesScreen }],
]
