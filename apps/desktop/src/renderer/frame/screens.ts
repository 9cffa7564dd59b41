import { t } from '@vellora/records/core/words.ts'
import { type ComponentType, createElement, use } from 'react'
import { HomeScreen } from '../home/HomeScreen.tsx'
import type { SectionId } from '../logic/sections.ts'

type OtherScreens = typeof import('./other-screens.ts')

let others: OtherScreens | undefined
let loading: Promise<OtherScreens> | undefined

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

/** The type of later screens that Home doesn't have. The browser takes 5 ms to cut each from the variable font. */
const LATER_TYPE = [
  '650 28px',
  '600 24px',
  '600 20px',
  '600 13px',
  '400 12.5px',
  '550 12.5px',
  '700 12.5px',
  '400 11.5px',
  '500 11.5px',
]

/** Whether every screen can be drawn at once. */
export function areScreensLoaded(): boolean {
  return others !== undefined
}

/** When idle, so that the Page's Library shows at its first opening, as it does at later ones. */
export function preloadLibrary(pageId: string): () => void {
  const waiting = requestIdleCallback(() => void loadOthers().then(others => others.readLibraryAhead(pageId)))
  return () => cancelIdleCallback(waiting)
}

/** When idle, a piece at a time, so that no first opening waits for its code, its type or the Calendar's Posts. */
export function preloadScreens(): void {
  requestIdleCallback(() => void loadOthers().then(others => others.readCalendarAhead()))
  for (const type of LATER_TYPE) requestIdleCallback(() => layOut(type))
}

/** A canvas would not do: the browser cuts the type of a page's own text apart from it. */
function layOut(type: string): void {
  const sample = document.createElement('span')
  sample.className = 'vl-unseen'
  sample.style.font = `${type} var(--font-sans)`
  sample.textContent = `${t('Home')} 0123456789`
  document.body.append(sample)
  sample.getBoundingClientRect()
  sample.remove()
}

function loadedOnUse<Props extends object>(
  pick: (others: OtherScreens) => ComponentType<Props>,
): ComponentType<Props> {
  return props => createElement(pick(others ?? use(loadOthers())), props)
}

function loadOthers(): Promise<OtherScreens> {
  loading ??= import('./other-screens.ts').then(loaded => {
    others = loaded
    return loaded
  })
  return loading
}
