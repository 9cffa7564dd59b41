/*
 * Holds the window's sections with their names and icons, and their order in the side column.
 * `SectionId` is taken from the keys of `SECTIONS`, so the groups can name only sections that
 * exist.
 */
import type { IconName } from '../kit/display/icons.ts'

export type Section = {
  readonly name: string
  readonly icon: IconName
  /** It shows one Page: under All Pages the person chooses one first. */
  readonly needsPage?: true
}

/**
 * `satisfies` checks the entries while `as const` keeps the exact keys, which `SectionId` needs. A
 * section added here does not appear in `SECTION_GROUPS` by itself.
 */
export const SECTIONS = {
  home: { name: 'Home', icon: 'home' },
  calendar: { name: 'Calendar', icon: 'calendar' },
  pipelines: { name: 'Pipelines', icon: 'pipeline', needsPage: true },
  library: { name: 'Library', icon: 'folder', needsPage: true },
  stats: { name: 'Stats', icon: 'chart', needsPage: true },
  members: { name: 'Members', icon: 'users', needsPage: true },
  page_settings: { name: 'Page settings', icon: 'sliders', needsPage: true },
  connections: { name: 'Connections', icon: 'link' },
  addons: { name: 'Add-ons', icon: 'addon' },
  settings: { name: 'Settings', icon: 'settings' },
} as const satisfies Record<string, Section>

export type SectionId = keyof typeof SECTIONS

/** The side column, from top to bottom. */
export const SECTION_GROUPS: readonly (readonly SectionId[])[] = [
  ['home', 'calendar', 'pipelines', 'library', 'stats'],
  ['members', 'page_settings'],
  ['connections', 'addons', 'settings'],
]
