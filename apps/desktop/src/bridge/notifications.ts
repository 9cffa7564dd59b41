import { NOTIFICATIONS_CHANNELS } from '../notifications/window-calls.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { family, signal } from './frame.ts'

export const notificationsApi = (host: BridgeHost) => ({
  ...family(host, NOTIFICATIONS_CHANNELS, { onChange: NOTIFICATIONS_CHANNELS.changed }),
  onPopUpPressed: signal(host, NOTIFICATIONS_CHANNELS.popUpPressed),
})
