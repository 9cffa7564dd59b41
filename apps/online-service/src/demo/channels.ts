import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import type { Service } from '../base/service-context.ts'
import { addChannel, xAllowances } from '../domain/channels.ts'
import type { DemoCast } from './people.ts'

/** The kinds of Channel that the bakery lacks: two of one platform, an ended login, a cover note, a limit on X. */
export function addDemoChannels(service: Service, { market: { id: pageId } }: DemoCast): void {
  const loginExpiredAt = new Date(service.now() - 5 * HOUR_MS).toISOString()
  const coverNote = 'This channel is not verified yet, so YouTube picks the cover of each video itself.'
  addChannel(service, { pageId, platform: 'instagram', name: 'night.market' })
  addChannel(service, { pageId, platform: 'instagram', name: 'night.market.stalls' })
  addChannel(service, {
    pageId,
    platform: 'tiktok',
    name: 'nightmarket',
    state: 'login_expired',
    loginExpiredAt,
  })
  addChannel(service, { pageId, platform: 'youtube', name: 'Night Market', coverNote })
  addChannel(service, { pageId, platform: 'x', name: 'nightmarket' })
  service.store.insert(xAllowances, { pageId, ofAMonth: 100 })
}
