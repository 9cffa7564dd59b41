import type { Push, WindowCall } from '@vellora/records/window/window-call.ts'
import type { AppWindow, DesktopRuntime } from '../../runtime/runtime.ts'
import { answeringOnlyTo } from './app-page.ts'
import { callerOf, type WindowHandler, type WindowHandlers } from './handlers-of.ts'
import { answerInWindowsWords, windowsLanguage } from './window-words.ts'

/** The main process's end of the bridge. Whatever is registered here answers the application's own page only. */
export type WindowLink = {
  /** Answers a family's requests, refusals in the window's language. Once a channel, at start. */
  readonly handleWindowCalls: (handlers: WindowHandlers) => void
  /** For what only a person may press: `callAsWindow` cannot reach these, and their answers are not translated. */
  readonly handleWindowOnlyCalls: (handlers: WindowHandlers) => void
  /** Runs a request's handler as if the page had asked. Refusals stay in English. */
  readonly callAsWindow: WindowCall
  /** Fire and forget: dropped when no window is open. */
  readonly tellEveryWindow: <Message>(channel: Push<Message>, message: NoInfer<Message>) => void
}

export function linkWindows(
  { requests, windows }: Pick<DesktopRuntime, 'requests' | 'windows'>,
  pageUrl: string,
): WindowLink {
  const fromAppPage = answeringOnlyTo(pageUrl)
  const registered = new Set<string>()
  const handled = new Map<string, WindowHandler>()

  function register(channel: string, handler: WindowHandler) {
    if (registered.has(channel)) throw new Error(`${channel} has a handler already.`)
    registered.add(channel)
    requests.handle(channel, fromAppPage(handler))
  }

  function handleWindowCall(channel: string, handler: WindowHandler) {
    register(channel, async (...args) => answerInWindowsWords(await handler(...args), windowsLanguage()))
    handled.set(channel, handler)
  }

  return {
    handleWindowCalls(handlers) {
      for (const [channel, handler] of handlers) handleWindowCall(channel, handler)
    },
    handleWindowOnlyCalls(handlers) {
      for (const [channel, handler] of handlers) register(channel, handler)
    },
    callAsWindow: callerOf(handled),
    tellEveryWindow(channel, message) {
      for (const window of windows.all()) if (!window.isDestroyed()) tellWindow(window, channel, message)
    },
  }
}

export function tellWindow<Message>(
  window: AppWindow,
  channel: Push<Message>,
  message: NoInfer<Message>,
): void {
  window.send(channel, message)
}
