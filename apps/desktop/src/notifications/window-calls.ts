import type { BellSeen } from '@vellora/records/notifications/bell-seen.ts'
import type { BellState } from '@vellora/records/notifications/notification-bell.ts'
import { call, push } from '@vellora/records/window/window-call.ts'

/** The window's calls about the signed-in person's bell, and the desktop pop-up that they pressed. */
export const NOTIFICATIONS_CHANNELS = {
  state: call<[], BellState>('notifications:state'),
  changed: push<BellState>('notifications:changed'),
  /** Settles once the bell has been read again. */
  refresh: call<[], void>('notifications:refresh'),
  markRead: call<[notificationId: string], BellPressed>('notifications:mark-read'),
  markAllRead: call<[], BellPressed>('notifications:mark-all-read'),
  acceptInvitation: call<[invitationId: string], BellPressed>('notifications:accept-invitation'),
  /** The keys of the entries that the person has seen on this Computer. */
  seen: call<[], BellSeen>('notifications:seen'),
  /** These take the place of the ones seen before. */
  markSeen: call<[keys: BellSeen], void>('notifications:mark-seen'),
  /** A pressed pop-up waits to be taken. */
  popUpPressed: push<null>('notifications:pop-up-pressed'),
  /** The pop-up pressed last, given once. */
  takePressed: call<[], PressedPopUp | null>('notifications:take-pressed'),
}

/** What a press in the bell came to. `message` is for the person. */
export type BellPressed = { readonly ok: true } | { readonly ok: false; readonly message: string }

export type PressedPopUp = {
  readonly notificationId: string
  readonly pageId: string
  readonly postId: string | null
}
