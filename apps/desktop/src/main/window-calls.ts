// The window's bridge imports these tables too: no Node and no runtime here.
import type { LookAnswer, UpdateAnswer, UpdateOffer } from '@vellora/records/core/update-offer.ts'
import { call, push, tryCall } from '@vellora/records/window/window-call.ts'

/** What the application menu of macOS asks of the window. */
export const MENU_CHANNELS = { ask: push<MenuAsk>('menu:ask') }

/** The screens that a menu item may ask the window for. */
export const MENU_ASKS = ['settings'] as const
export type MenuAsk = (typeof MENU_ASKS)[number]

/** The main process asks about unsaved changes before the window may go. */
export const UNSAVED_CHANNELS = {
  ask: push<UnsavedQuestion>('unsaved:ask'),
  answer: call<[id: number, answer: UnsavedAnswer], void>('unsaved:answer'),
}

/** The window's answers about unsaved changes, in the order in which they can come. */
export const UNSAVED_ANSWERS = ['nothing', 'asking', 'leave', 'stay'] as const
export type UnsavedAnswer = (typeof UNSAVED_ANSWERS)[number]
export type UnsavedQuestion = { readonly id: number }

/** The window's calls about updates of Vellora. */
export const UPDATES_CHANNELS = {
  read: call<[], UpdateOffer>('updates:read'),
  check: call<[], LookAnswer>('updates:check'),
  accept: call<[], UpdateAnswer>('updates:accept'),
  decline: call<[], void>('updates:decline'),
  changed: push<UpdateOffer>('updates:changed'),
}

/** The window's calls about what macOS lets Vellora reach. */
export const MAC_ACCESS_CHANNELS = {
  loginItemNeedsApproval: tryCall<[], boolean>('mac-access:login-item-needs-approval'),
  openSystemSettings: tryCall<[pane: SystemSettingsPane], null>('mac-access:open-system-settings'),
}
export type SystemSettingsPane = 'login-items' | 'files-and-folders'
