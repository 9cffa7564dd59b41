import type { MenuEntry } from '../tray-menu.ts'

/** What the tray's thread is started with. */
export type TrayStart = {
  readonly iconPath: string
  readonly tooltip: string
  /** `WINDOW`: the thread's window, once it has one. `STOPPED`: 1 when the thread is to end. */
  readonly shared: BigInt64Array
}
export const WINDOW = 0
export const STOPPED = 1

/** Posted to that window, it has the thread read its messages. */
export const READ_MESSAGES = 0x8001

export type ToTray =
  | { readonly kind: 'menu'; readonly entries: readonly MenuEntry[] }
  | { readonly kind: 'pop-up'; readonly title: string; readonly body: string }

export type FromTray =
  | { readonly kind: 'icon'; readonly isShown: boolean }
  | { readonly kind: 'item pressed'; readonly id: number }
  | { readonly kind: 'icon pressed' | 'pop-up pressed' | 'pop-up gone' }
