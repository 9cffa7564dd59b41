import { isRecord } from '@vellora/records/core/parsed.ts'
import { UPDATES_CHANNELS, type UpdateAnswer, type UpdateOffer } from '../main/channels.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { listener, operation } from './frame.ts'

/** The application's own updates. */
export const updatesApi = (host: BridgeHost) => {
  const onMessage = listener<UpdateOffer | null>(host, UPDATES_CHANNELS.changed)
  return {
    read: operation<[], UpdateOffer>(host, UPDATES_CHANNELS.read),
    check: operation<[], 'found' | 'none' | 'failed'>(host, UPDATES_CHANNELS.check),
    accept: operation<[], UpdateAnswer>(host, UPDATES_CHANNELS.accept),
    decline: operation<[], void>(host, UPDATES_CHANNELS.decline),
    onChanged: (callback: (offer: UpdateOffer) => void) =>
      onMessage(offer => {
        if (isRecord(offer)) callback(offer)
      }),
  }
}
