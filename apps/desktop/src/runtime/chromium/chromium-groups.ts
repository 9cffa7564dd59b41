import type { AppWindow, DesktopRuntime, OperatingSystem } from '../runtime.ts'
import { type ChromiumWindow, createAppWindow } from './app-window.ts'
import { createBrowser } from './browser.ts'
import { hasXServer } from './browser-process.ts'
import { createDialogs } from './dialogs/dialogs.ts'
import { createPageRequests } from './page-requests.ts'
import { createPrinting } from './printing.ts'
import { createRequests } from './requests.ts'
import { createSystemWindows } from './system-windows.ts'
import { createTheme } from './theme.ts'

export type ChromiumParts = {
  readonly platform: OperatingSystem
  /** Where the browser keeps its profile, ours alone. Asked when a browser is first needed. */
  readonly sessionFolder: () => string
  /** The switches of this run, without dashes ("lang" with "he"). Asked when a browser is first needed. */
  readonly switches: () => ReadonlyMap<string, string | undefined>
  /** A run from source with the quiet window: nothing on the screen, and a port that tests can join. */
  readonly unseen: boolean
}

export type ChromiumGroups = Pick<
  DesktopRuntime,
  'windows' | 'requests' | 'scheme' | 'dialogs' | 'printing' | 'theme'
> & {
  /** For a quit: closes every window as its close button would. False when one of them was held open. */
  readonly closeWindows: () => boolean
  /** Ends the browser with everything in it. */
  readonly close: () => Promise<void>
}

/** What a page may ask of the computer when everything is refused. */
const ALWAYS_GRANTED = ['clipboardSanitizedWrite']

export function createChromiumGroups(parts: ChromiumParts): ChromiumGroups {
  const { platform, sessionFolder, switches, unseen } = parts
  const browser = createBrowser(() => ({
    platform,
    use: unseen ? 'unseen' : 'windows',
    profile: sessionFolder(),
    added: switches(),
  }))
  const pageRequests = createPageRequests()
  const requests = createRequests()
  const theme = createTheme()
  const systemWindows = !unseen && hasXServer(platform) ? createSystemWindows() : undefined
  const windows = new Map<AppWindow, ChromiumWindow>()
  const dialogs = createDialogs({
    platform,
    browser,
    pageRequests,
    theme,
    systemWindows,
    language: () => (switches().get('lang') === 'he' ? 'he' : 'en'),
    pageOf: async window => windows.get(window)?.openPage(),
  })
  let refusesPermissions = false

  browser.onStart(devTools => {
    pageRequests.serve(devTools)
    if (refusesPermissions) devTools.tell('Browser.grantPermissions', { permissions: ALWAYS_GRANTED })
  })

  function make(settings: Parameters<DesktopRuntime['windows']['make']>[0]): AppWindow {
    const made = createAppWindow(settings, {
      platform,
      browser,
      pageRequests,
      requests,
      theme,
      systemWindows,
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
    closeWindows: () => [...windows.values()].every(({ close }) => close()),
    async close() {
      for (const window of windows.keys()) window.destroy()
      await browser.close()
    },
  }
}
