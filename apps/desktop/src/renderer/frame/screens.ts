import { type ComponentType, lazy } from 'react'
import { HomeScreen } from '../home/HomeScreen.tsx'
import type { SectionId } from './sections.ts'

const loadOthers = () => import('./other-screens.ts')

export const PagePicker = loadedOnUse(others => others.PagesScreen)
export const FirstRunWizard = loadedOnUse(others => others.FirstRunWizard)
export const AnotherPageScreen = loadedOnUse(others => others.AnotherPageScreen)

export const SCREENS: Readonly<Record<SectionId, ComponentType>> = {
  home: HomeScreen,
  calendar: loadedOnUse(others => others.CalendarScreen),
  pipelines: loadedOnUse(others => others.PipelinesScreen),
  library: loadedOnUse(others => others.LibraryScreen),
  stats: loadedOnUse(others => others.StatsScreen),
  members: loadedOnUse(others => others.MembersScreen),
  page_settings: loadedOnUse(others => others.PageSettingsScreen),
  addons: loadedOnUse(others => others.AddonsPage),
  settings: loadedOnUse(others => others.SettingsScreen),
  connections: loadedOnUse(others => others.ConnectionsScreen),
}

/** At the first idle moment, so that no first opening waits for its code. */
export function preloadScreens(): void {
  requestIdleCallback(() => void loadOthers())
}

function loadedOnUse<Props>(pick: (others: Awaited<ReturnType<typeof loadOthers>>) => ComponentType<Props>) {
  return lazy(async () => ({ default: pick(await loadOthers()) }))
}
