import { MENU_ASKS, MENU_CHANNELS, type MenuAsk } from '../main/channels.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { listener } from './frame.ts'

/** What the application menu of macOS asks of the window. */
export const menuApi = (host: BridgeHost) => {
  const onMessage = listener<unknown>(host, MENU_CHANNELS.ask)
  return {
    onAsk: (callback: (ask: MenuAsk) => void) =>
      onMessage(message => {
        const ask = MENU_ASKS.find(known => known === message)
        if (ask) callback(ask)
      }),
  }
}
