import type { Remove } from '../base/listeners.ts'
import { MENU_ASKS, MENU_CHANNELS, type MenuAsk } from '../main/window-calls.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { listener } from './frame.ts'

export function menuApi(host: BridgeHost) {
  const callbacks = new Set<(ask: MenuAsk) => void>()
  // A window that was made for the ask gets it before its frame listens.
  let undelivered: MenuAsk | undefined

  function receive(ask: MenuAsk) {
    if (!MENU_ASKS.includes(ask)) return
    undelivered = callbacks.size === 0 ? ask : undefined
    for (const callback of [...callbacks]) callback(ask)
  }
  listener(host, MENU_CHANNELS.ask)(receive)

  return {
    onAsk(callback: (ask: MenuAsk) => void): Remove {
      callbacks.add(callback)
      if (undelivered) receive(undelivered)
      return () => void callbacks.delete(callback)
    },
  }
}
