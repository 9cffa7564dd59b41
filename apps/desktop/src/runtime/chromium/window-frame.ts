import type { WindowSettings } from '../runtime.ts'
import type { OpenPage } from './browser.ts'
import type { Bounds } from './protocol.ts'
import type { SystemWindows } from './system-windows.ts'

/** The window around a page, as the desktop handles it. */
export type WindowFrame = {
  readonly bounds: () => Promise<Bounds>
  readonly setBounds: (bounds: Bounds) => Promise<void>
  /** Also brings a minimised window back. */
  readonly show: (how: 'focused' | 'inactive') => Promise<void>
  readonly hide: () => Promise<void>
}

type Size = { readonly width: number; readonly height: number }

/** Where a window cannot be taken off the screen, hiding it minimises it. */
export function windowFrame(
  { browser, session, targetId, systemName }: OpenPage,
  systemWindows: SystemWindows | undefined,
): WindowFrame {
  let isWithdrawn = false

  const frame: WindowFrame = {
    bounds: async () => (await browser.ask('Browser.getWindowForTarget', { targetId })).bounds,
    async setBounds(bounds) {
      const { windowId } = await browser.ask('Browser.getWindowForTarget', { targetId })
      await browser.ask('Browser.setWindowBounds', { windowId, bounds })
    },
    async show(how) {
      if (isWithdrawn) await systemWindows?.putBack(systemName)
      isWithdrawn = false
      if ((await frame.bounds()).windowState === 'minimized') await frame.setBounds({ windowState: 'normal' })
      if (how === 'focused') session.send('Page.bringToFront', {})
    },
    async hide() {
      // The page counts as unseen only when its window is minimised first.
      await frame.setBounds({ windowState: 'minimized' })
      if (!systemWindows) return
      await systemWindows.withdraw(systemName)
      isWithdrawn = true
    },
  }
  return frame
}

/** Gives a window back its least size, which the desktop does not enforce. */
export async function enforceMinimumSize(
  frame: WindowFrame,
  { width, height }: Size,
  { minWidth, minHeight }: Pick<WindowSettings, 'minWidth' | 'minHeight'>,
): Promise<void> {
  if (width >= minWidth && height >= minHeight) return
  await frame.setBounds({ width: Math.max(width, minWidth), height: Math.max(height, minHeight) })
}
