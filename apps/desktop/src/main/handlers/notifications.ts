/*
 * Lets the window read the bell, press what is in it and keep track of what was seen. Most calls
 * go straight to a keeper's function, and the two that name one notification pass through an id
 * check first. Changes travel back separately, pushed to every window.
 */
import { isRecordId } from '@vellora/records/core/record-id.ts'
import type { createBellSeenKeeper } from '../../home/person-records.ts'
import type { NotificationsKeeper } from '../../notifications/notifications-keeper.ts'
import type { PopUpPresses } from '../../notifications/pop-up-presses.ts'
import { type BellPressed, NOTIFICATIONS_CHANNELS } from '../../notifications/window-calls.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

/**
 * Only `take` is asked for, so a test can stand in for the presses with one function.
 */
export type NotificationsDeps = {
  readonly bell: NotificationsKeeper
  readonly bellSeen: ReturnType<typeof createBellSeenKeeper>
  readonly presses: Pick<PopUpPresses, 'take'>
}

/** Lets the window show the bell and press in it, and pushes what changes there. */
export function serveNotifications(link: WindowLink, deps: NotificationsDeps): void {
  link.handleWindowCalls(notificationsHandlers(deps))
  deps.bell.onChange(state => link.tellEveryWindow(NOTIFICATIONS_CHANNELS.changed, state))
}

export function notificationsHandlers({ bell, bellSeen, presses }: NotificationsDeps): WindowHandlers {
  // The keepers' functions are handed over detached from their objects, so they must not rely on
  // `this`.
  return handlersOf(NOTIFICATIONS_CHANNELS, {
    state: bell.state,
    refresh: bell.refresh,
    markRead: withId(bell.markRead),
    markAllRead: bell.markAllRead,
    acceptInvitation: withId(bell.acceptInvitation),
    seen: bellSeen.read,
    markSeen: bellSeen.keep,
    takePressed: presses.take,
  })
}

/**
 * A bad id resolves to an ordinary refusal instead of throwing, so the caller handles one kind of
 * answer.
 */
function withId(press: (id: string) => Promise<BellPressed>) {
  return async (id: unknown): Promise<BellPressed> =>
    isRecordId(id) ? press(id) : { ok: false, message: "That is not something in Vellora's bell." }
}
