import { type ComponentType, lazy } from 'react'
import { HomeScreen } from '../home/HomeScreen.tsx'
import type { SectionId } from './sections.ts'

const loaders: (() => Promise<unknown>)[] = []

export const PagePicker = loadedOnUse(async () => (await import('./PagesScreen.tsx')).PagesScreen)
export const FirstRunWizard = loadedOnUse(
  async () => (await import('../start/FirstRunWizard.tsx')).FirstRunWizard,
)
export const AnotherPageScreen = loadedOnUse(
  async () => (await import('../start/AnotherPageScreen.tsx')).AnotherPageScreen,
)

/** Each section's screen. What is not listed here has no button in the frame. */
export const SCREENS: Readonly<Partial<Record<SectionId, ComponentType>>> = {
  home: HomeScreen,
  calendar: loadedOnUse(async () => (await import('../calendar/CalendarScreen.tsx')).CalendarScreen),
  pipelines: loadedOnUse(async () => (await import('../pipelines/PipelinesScreen.tsx')).PipelinesScreen),
  library: loadedOnUse(async () => (await import('../library/LibraryScreen.tsx')).LibraryScreen),
  stats: loadedOnUse(async () => (await import('../stats/StatsScreen.tsx')).StatsScreen),
  members: loadedOnUse(async () => (await import('../members/MembersScreen.tsx')).MembersScreen),
  page_settings: loadedOnUse(
    async () => (await import('../page-settings/PageSettingsScreen.tsx')).PageSettingsScreen,
  ),
  addons: loadedOnUse(async () => (await import('../addons/AddonsPage.tsx')).AddonsPage),
  settings: loadedOnUse(async () => (await import('../settings/SettingsScreen.tsx')).SettingsScreen),
  connections: loadedOnUse(
    async () => (await import('../connections/ConnectionsScreen.tsx')).ConnectionsScreen,
  ),
}

/** Loads one screen's code at each idle moment, so that no first opening waits for it. */
export function preloadScreens(): void {
  const load = loaders.shift()
  if (load) requestIdleCallback(() => void load().then(preloadScreens))
}

function loadedOnUse<Props>(load: () => Promise<ComponentType<Props>>) {
  loaders.push(load)
  return lazy(async () => ({ default: await load() }))
}
