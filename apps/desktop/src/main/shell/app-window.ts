import type { Language } from '@vellora/records/core/words.ts'
import type { AppWindow, DesktopRuntime, Picture, WindowSettings } from '../../runtime/runtime.ts'
import { LANGUAGE_ARGUMENT } from '../../settings/window-calls.ts'
import { mayShow } from '../media/may-show.ts'
import { type DevelopmentAction, developmentShortcut } from './development-shortcuts.ts'
import { developmentWindowDetails } from './windows-registration.ts'

export type AppWindowDeps = {
  readonly runtime: Pick<DesktopRuntime, 'application' | 'paths' | 'windows'>
  readonly pageUrl: string
  /** Path of the bundled script that gives the page its way to the main process. */
  readonly bridge: string
  readonly language: Language
  readonly unseen: boolean
  readonly icon: Picture | undefined
  readonly chrome: Pick<WindowSettings, 'background' | 'titleBar'>
}

/** Makes the application's window, hidden, and lets it show only the application's own page. */
export function makeAppWindow({
  runtime,
  pageUrl,
  bridge,
  language,
  unseen,
  icon,
  chrome,
}: AppWindowDeps): AppWindow {
  const window = runtime.windows.make({
    ...chrome,
    width: 1120,
    height: 760,
    minWidth: 800,
    minHeight: 560,
    title: 'Vellora',
    icon,
    bridge,
    pageArguments: [LANGUAGE_ARGUMENT + language],
    unseen,
    mayShow: navigation => mayShow(navigation, pageUrl),
    details: developmentWindowDetails(runtime),
  })
  if (!runtime.application.isPackaged) {
    window.onKey(press => {
      const action = developmentShortcut(press)
      if (action) DEVELOPMENT_ACTIONS[action](window)
    })
  }
  return window
}

const DEVELOPMENT_ACTIONS: Readonly<Record<DevelopmentAction, (window: AppWindow) => void>> = {
  reload: window => window.reload('cached'),
  'reload afresh': window => window.reload('fresh'),
  'developer tools': window => window.toggleDeveloperTools(),
}
