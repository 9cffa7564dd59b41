import type { WindowCall } from '@vellora/records/core/window-call.ts'
import type { DesktopRuntime } from '../../runtime/runtime.ts'
import type { WindowHandler, WindowHandlers } from './app-page.ts'
import { answerInWindowsWords, windowsLanguage } from './window-words.ts'

/** The main process's end of the window: what it answers there, and what it tells. */
export type WindowLink = {
  /** The address of the window's page; handlers answer no other sender. */
  readonly pageUrl: string
  /** Answers a family's requests, refusals in the window's language. Once a channel, at start. */
  handleWindowCalls: (handlers: WindowHandlers) => void
  /** Runs a request's handler as if the page had asked. Refusals stay in English. */
  callAsWindow: WindowCall
  /** Nothing waits for it, and nobody hears it when there is no window. */
  tellEveryWindow: (channel: string, message: unknown) => void
}

export function linkWindows(
  { requests, windows }: Pick<DesktopRuntime, 'requests' | 'windows'>,
  pageUrl: string,
): WindowLink {
  const handled = new Map<string, WindowHandler>()

  function handleWindowCalls(handlers: WindowHandlers) {
    for (const [channel, handler] of Object.entries(handlers)) {
      handled.set(channel, handler)
      requests.handle(channel, async (sender, ...args) =>
        answerInWindowsWords(await handler(sender, ...args), windowsLanguage()),
      )
    }
  }

  async function callAsWindow(channel: string, ...args: readonly unknown[]) {
    const handler = handled.get(channel)
    if (!handler) throw new Error(`Nothing answers ${channel} in this build of Vellora.`)
    return handler({ frameAddress: pageUrl }, ...args)
  }

  function tellEveryWindow(channel: string, message: unknown) {
    for (const window of windows.all()) if (!window.isDestroyed()) window.send(channel, message)
  }

  return { pageUrl, handleWindowCalls, callAsWindow, tellEveryWindow }
}
