import { spokenIn } from '@vellora/records/core/words.ts'
import type { AppWindow, DesktopRuntime, OperatingSystem } from '../runtime.ts'
import { type ChromiumWindow, createAppWindow } from './app-window.ts'
import { createBrowser } from './browser.ts'
import { type BrowserRun, hasXServer, neededBrowser } from './browser-process.ts'
import { createDialogs } from './dialogs/dialogs.ts'
import { createPageRequests } from './page-requests.ts'
import { createPrinting } from './printing.ts'
import { createRequests } from './requests.ts'
import { createSystemWindows, type SystemWindows } from './system-windows.ts'
import { createTheme } from './theme.ts'

export type ChromiumDeps = {
  readonly platform: OperatingSystem
  /** Where the browser keeps its profile, ours alone. Asked when a browser is first needed. */
  readonly sessionFolder: () => string
  /** The switches of this run, without dashes ("lang" with "he"). Asked when a browser is first needed. */
  readonly switches: () => ReadonlyMap<string, string | undefined>
  /** A run from source with the quiet window: nothing on the screen. */
  readonly unseen: boolean
  /** Whether a hidden window has a tray to come back from. */
  readonly hasTray: () => boolean
  /** Windows' own; on Linux the X server's. */
  readonly systemWindows?: SystemWindows
  readonly isDesktopDark: () => Promise<boolean>
}

export type ChromiumGroups = Pick<
  DesktopRuntime,
  'windows' | 'requests' | 'scheme' | 'dialogs' | 'printing' | 'theme'
> & {
  /** Fails, with a sentence for the person, where no window can show. */
  readonly whenReady: () => Promise<void>
  /** For a quit: closes every window as its close button would. False when a listener kept one open. */
  readonly closeWindows: () => boolean
  /** Ends the browser with everything in it. */
  readonly close: () => Promise<void>
}

/** What a page may ask of the computer when everything is refused. */
const ALWAYS_GRANTED = ['clipboardSanitizedWrite']

export function createChromiumGroups(deps: ChromiumDeps): ChromiumGroups {
  const { platform, sessionFolder, switches, unseen, hasTray } = deps
  const use: BrowserRun['use'] = unseen ? 'unseen' : 'windows'
  const language = () => (switches().get('lang') === 'he' ? 'he' : 'en')
  const theme = createTheme(deps.isDesktopDark)
  const browser = createBrowser(() => ({
    platform,
    use,
    profile: sessionFolder(),
    added: switches(),
    look: theme.chosen(),
  }))
  const pageRequests = createPageRequests()
  const requests = createRequests()
  const ownWindows = hasXServer(platform) ? createSystemWindows(hasTray) : deps.systemWindows
  const systemWindows = unseen ? undefined : ownWindows
  const windows = new Map<AppWindow, ChromiumWindow>()
  const dialogs = createDialogs({
    platform,
    browser,
    pageRequests,
    theme,
    systemWindows,
    language,
    pageOf: async window => windows.get(window)?.openPage(),
  })
  let refusesPermissions = false

  browser.onStart(devTools => {
    if (platform === 'linux') theme.browserStarted()
    pageRequests.serve(devTools)
    if (refusesPermissions) devTools.send('Browser.grantPermissions', { permissions: ALWAYS_GRANTED })
  })

  function make(settings: Parameters<DesktopRuntime['windows']['make']>[0]): AppWindow {
    const made = createAppWindow(settings, {
      platform,
      browser,
      pageRequests,
      requests,
      theme,
      systemWindows,
      language,
    })
    if (settings.icon) pageRequests.setIcon(settings.icon)
    windows.set(made.window, made)
    made.window.onClosed(() => windows.delete(made.window))
    return made.window
  }

  return {
    windows: {
      servePage: pageRequests.servePage,
      make,
      all: () => [...windows.keys()],
      focused: () => [...windows.values()].find(({ isFocused }) => isFocused())?.window,
      refusePermissions() {
        refusesPermissions = true
      },
    },
    requests,
    scheme: pageRequests.scheme,
    dialogs,
    printing: createPrinting(platform, switches),
    theme: theme.calls,
    async whenReady() {
      spokenIn(language(), () => neededBrowser({ platform, use }))
    },
    closeWindows: () => [...windows.values()].every(({ close }) => close()),
    async close() {
      for (const window of windows.keys()) window.destroy()
      await browser.close()
    },
  }
}
