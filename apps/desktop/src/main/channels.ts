// The window's bridge imports these tables too: no Node and no runtime here.

export const MENU_CHANNELS = { ask: 'menu:ask' } as const

/** The screens that a menu item may ask the window for. */
export const MENU_ASKS = ['settings'] as const
export type MenuAsk = (typeof MENU_ASKS)[number]

export const UNSAVED_CHANNELS = { ask: 'unsaved:ask', answer: 'unsaved:answer' } as const

/** What the window holds that is not saved, in the order in which it answers. */
export const UNSAVED_ANSWERS = ['nothing', 'asking', 'leave', 'stay'] as const
export type UnsavedAnswer = (typeof UNSAVED_ANSWERS)[number]
export type UnsavedQuestion = { readonly id: number }

export const UPDATES_CHANNELS = {
  read: 'updates:read',
  check: 'updates:check',
  accept: 'updates:accept',
  decline: 'updates:decline',
  changed: 'updates:changed',
} as const

/** What the window shows of updates. */
export type UpdateOffer = {
  readonly version: string
  readonly phase: 'idle' | 'downloading' | 'ready'
  /** The version on its way or ready. */
  readonly newVersion?: string
  /** The person is to be asked, or has said yes. */
  readonly asking: boolean
  /** The person said yes while Posts are being made. */
  readonly waitingForPosts: boolean
}
export type UpdateAnswer = 'not-ready' | 'kept-editing' | 'restarting' | 'after-posts'

export const MAC_ACCESS_CHANNELS = {
  loginItemNeedsApproval: 'mac-access:login-item-needs-approval',
  openSystemSettings: 'mac-access:open-system-settings',
} as const
export type SystemSettingsPane = 'login-items' | 'files-and-folders'
