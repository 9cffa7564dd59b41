import { MENU_ASKS, MENU_CHANNELS, type MenuAsk } from '../main/channels.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { listener } from './frame.ts'

export const menuApi = (host: BridgeHost) => ({
  onAsk: (callback: (ask: MenuAsk) => void) =>
    listener(
      host,
      MENU_CHANNELS.ask,
    )(ask => {
      if (MENU_ASKS.includes(ask)) callback(ask)
    }),
})
