import { isRecordId } from '@vellora/records/core/record-id.ts'
import type { createBellSeenKeeper } from '../../home/person-records.ts'
import { NOTIFICATIONS_CHANNELS } from '../../notifications/channels.ts'
import type { BellPressed, NotificationsKeeper } from '../../notifications/notifications-keeper.ts'
import type { PopUpPresses } from '../../notifications/pop-up-presses.ts'
import { answeringOnlyTo, type WindowHandlers } from '../window-calls/app-page.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

export type NotificationsDeps = {
  readonly bell: NotificationsKeeper
  readonly bellSeen: ReturnType<typeof createBellSeenKeeper>
  readonly presses: Pick<PopUpPresses, 'take'>
}

/** Lets the window show the bell and press in it, and tells it what changes there. */
export function serveNotifications(link: WindowLink, deps: NotificationsDeps): void {
  link.handleWindowCalls(notificationsHandlers(deps, link.pageUrl))
  deps.bell.onChange(state => link.tellEveryWindow(NOTIFICATIONS_CHANNELS.changed, state))
}

export function notificationsHandlers(
  { bell, bellSeen, presses }: NotificationsDeps,
  pageUrl: string,
): WindowHandlers {
  const fromAppPage = answeringOnlyTo(pageUrl)
  return {
    [NOTIFICATIONS_CHANNELS.state]: fromAppPage(bell.state),
    [NOTIFICATIONS_CHANNELS.refresh]: fromAppPage(bell.refresh),
    [NOTIFICATIONS_CHANNELS.markRead]: fromAppPage(withId(bell.markRead)),
    [NOTIFICATIONS_CHANNELS.markAllRead]: fromAppPage(bell.markAllRead),
    [NOTIFICATIONS_CHANNELS.acceptInvitation]: fromAppPage(withId(bell.acceptInvitation)),
    [NOTIFICATIONS_CHANNELS.seen]: fromAppPage(bellSeen.read),
    [NOTIFICATIONS_CHANNELS.markSeen]: fromAppPage(bellSeen.keep),
    [NOTIFICATIONS_CHANNELS.takePressed]: fromAppPage(presses.take),
  }
}

function withId(press: (id: string) => Promise<BellPressed>) {
  return async (id: unknown): Promise<BellPressed> =>
    isRecordId(id) ? press(id) : { ok: false, message: "That is not something in Vellora's bell." }
}
