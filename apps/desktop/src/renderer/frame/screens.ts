import { type ComponentType, lazy } from 'react'
import type { SectionId } from './sections.ts'

export const PagePicker = loadedOnUse(async () => (await import('./PagesScreen.tsx')).PagesScreen)

/** Each section's screen, and the agent panel. What is not listed here has no button in the frame. */
export const SCREENS: Readonly<Partial<Record<SectionId | 'agent', ComponentType>>> = {
  home: PagePicker,
}

function loadedOnUse(load: () => Promise<ComponentType>): ComponentType {
  return lazy(async () => ({ default: await load() }))
}
