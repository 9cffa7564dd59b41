import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import { table } from '../../base/database.ts'
import type { Service } from '../../base/service-context.ts'
import type { Channel } from '../channels.ts'
import { followersBefore, followersThrough, LAST_READING_MS } from '../posts/post-numbers.ts'
import { publishedOn, type Span } from './stats.ts'

const counted = table('counted', { count: 'number' })

const PUBLISHED_BEFORE = `
  SELECT count(*) AS count FROM postChannels WHERE channelId = ? AND state = 'published' AND publishedAt < ?`

/** By Channel: who came with all that went out there before a day. Nobody comes with it any more. */
const settled = new Map<string, { readonly until: string; readonly count: number; readonly sum: number }>()

/** How many people follow a Channel now. */
export function followersOf(service: Service, channel: Channel): number {
  const { store, now } = service
  const until = new Date(Math.floor((now() - LAST_READING_MS) / DAY_MS) * DAY_MS).toISOString()
  const cameWith = (span: Partial<Span>) =>
    sumOf(publishedOn(store, channel, span).map(publishing => followersThrough(publishing, now())))
  const count = store.select(counted, PUBLISHED_BEFORE, channel.id, until)[0]?.count ?? 0
  const known = settled.get(channel.id)
  const isKnown = known?.until === until && known.count === count
  const sum = isKnown ? known.sum : cameWith({ until })
  settled.set(channel.id, { until, count, sum })
  return followersBefore(channel.id) + sum + cameWith({ from: until })
}
