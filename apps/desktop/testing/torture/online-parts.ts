import { onlineService } from '../../src/session/online-service.ts'
import type { Random } from './torments.ts'

/** How a Computer reaches the online service. */
export type OnlineConnection = {
  readonly address: string
  readonly token: string
  readonly timeoutMs: number
  /** One call in so many is lost; 0 for none. */
  readonly losesOneIn: number
}

/** What the clients of the online service are made from, on a connection that may lose calls. */
export function onlineParts(
  { address, token, timeoutMs, losesOneIn }: OnlineConnection,
  random: Random,
  onLost: () => void,
) {
  const fetch = losesOneIn === 0 ? globalThis.fetch : lossyFetch(random, losesOneIn, onLost)
  return {
    service: onlineService({ baseUrl: address, timeoutMs, fetch }),
    vault: { get: async () => token },
    fetch,
    partTimeoutMs: timeoutMs,
    allowLoopback: address,
  }
}

/** Half of the calls that it loses were answered before. */
function lossyFetch(random: Random, oneIn: number, onLost: () => void): typeof fetch {
  return async (url, request) => {
    const luck = random(oneIn * 2)
    if (luck > 1) return fetch(url, request)
    onLost()
    if (luck === 1) await (await fetch(url, request)).arrayBuffer()
    throw new TypeError('fetch failed')
  }
}
