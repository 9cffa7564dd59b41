import { isRecord } from '@vellora/records/core/parsed.ts'
import type { UpdateOffer } from '@vellora/records/core/update-offer.ts'
import { UPDATES_CHANNELS } from '../main/window-calls.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { family, listener } from './frame.ts'

export const updatesApi = (host: BridgeHost) => ({
  ...family(host, UPDATES_CHANNELS),
  onChanged: (callback: (offer: UpdateOffer) => void) =>
    listener(
      host,
      UPDATES_CHANNELS.changed,
    )(offer => {
      if (isRecord(offer)) callback(offer)
    }),
})
