import type { BellSeen } from '@vellora/records/notifications/bell-seen.ts'
import type { BellState } from '@vellora/records/notifications/notification-bell.ts'
import { NOTIFICATIONS_CHANNELS } from '../notifications/channels.ts'
import type { BellPressed } from '../notifications/notifications-keeper.ts'
import type { PressedPopUp } from '../notifications/pop-up-presses.ts'
import type { BridgeHost, Remove } from '../runtime/runtime.ts'
import { listener, operation } from './frame.ts'

/** The signed-in person's bell, and the desktop pop-up that they pressed. */
export const notificationsApi = (host: BridgeHost) => ({
  state: operation<[], BellState>(host, NOTIFICATIONS_CHANNELS.state),
  /** Settles once the bell has been read again. */
  refresh: operation<[], void>(host, NOTIFICATIONS_CHANNELS.refresh),
  markRead: operation<[notificationId: string], BellPressed>(host, NOTIFICATIONS_CHANNELS.markRead),
  markAllRead: operation<[], BellPressed>(host, NOTIFICATIONS_CHANNELS.markAllRead),
  acceptInvitation: operation<[invitationId: string], BellPressed>(
    host,
    NOTIFICATIONS_CHANNELS.acceptInvitation,
  ),
  /** The keys of the entries that the person has seen on this Computer. */
  seen: operation<[], BellSeen>(host, NOTIFICATIONS_CHANNELS.seen),
  /** These take the place of the ones seen before. */
  markSeen: operation<[keys: BellSeen], void>(host, NOTIFICATIONS_CHANNELS.markSeen),
  /** The pop-up pressed last, given once. */
  takePressed: operation<[], PressedPopUp | null>(host, NOTIFICATIONS_CHANNELS.takePressed),
  onChange: listener<BellState>(host, NOTIFICATIONS_CHANNELS.changed),
  /** A pressed pop-up waits to be taken. */
  onPopUpPressed: (callback: () => void): Remove =>
    host.listen(NOTIFICATIONS_CHANNELS.popUpPressed, () => callback()),
})
