import { join } from 'node:path'
import type { Sender } from '../../runtime/runtime.ts'
import type { WindowHandler } from './handlers-of.ts'

/** The folder of the built page. The runtime serves it, and says at which address. */
export function rendererPagePath(applicationFolder: string): string {
  return join(applicationFolder, 'dist', 'renderer')
}

/** Whether an address is the very page that the window shows, nothing added. */
export function isAppPage(address: unknown, pageUrl: string): boolean {
  return (
    typeof address === 'string' && URL.canParse(address) && new URL(address).href === new URL(pageUrl).href
  )
}

/** Wraps handlers so that nobody but the application's own page can have them run. */
export function answeringOnlyTo(pageUrl: string) {
  return (handler: WindowHandler) =>
    (sender: Sender, ...args: readonly unknown[]) => {
      if (!isAppPage(sender.frameAddress, pageUrl)) throw new Error("Only Vellora's own window may ask this.")
      return handler(...args)
    }
}
