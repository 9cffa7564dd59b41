import type { Sender } from '../../runtime/runtime.ts'

export type WindowHandler = (sender: Sender, ...args: readonly unknown[]) => unknown

/** A family's handlers by the channels they answer. */
export type WindowHandlers = Readonly<Record<string, WindowHandler>>

/** Whether an address is the very page that the window shows, nothing added. */
export function isAppPage(address: unknown, pageUrl: string): boolean {
  return (
    typeof address === 'string' && URL.canParse(address) && new URL(address).href === new URL(pageUrl).href
  )
}

/** Wraps handlers so that nobody but the application's own page can have them run. */
export function answeringOnlyTo(pageUrl: string) {
  return (handler: (...args: readonly unknown[]) => unknown): WindowHandler =>
    (sender, ...args) => {
      if (!isAppPage(sender.frameAddress, pageUrl)) throw new Error("Only Vellora's own window may ask this.")
      return handler(...args)
    }
}
