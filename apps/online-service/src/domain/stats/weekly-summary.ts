import {
  addDays,
  clockInZone,
  DAY_MS,
  HOUR_MS,
  MOST_AHEAD_MS,
  MOST_BEHIND_MS,
  weekdayOf,
} from '@vellora/records/core/calendar-days.ts'
import { instantOnClock } from '@vellora/records/pipelines/cadence/slots.ts'
import { formatCount } from '@vellora/records/stats/stats-headline.ts'
import { eachAlone } from '../../base/each-alone.ts'
import type { Service } from '../../base/service-context.ts'
import { timeZoneOfPerson } from '../computer-reports.ts'
import { notifications, notify } from '../notifications.ts'
import { members, pages } from '../pages.ts'
import { postChannels, posts } from '../posts/posts.ts'
import { countCell, postCount, publishedIn, type Span } from './stats.ts'

const EVENT = 'weekly_summary'
const SUNDAY = 6
const GOES_OUT_HOUR = 9
const GOES_OUT_AT = '09:00'
const GRACE_HOURS = 12

/** When it is first Sunday 09:00 anywhere, counted from a Thursday: 1 January 1970. */
const FIRST_OPEN_MS = 3 * DAY_MS + GOES_OUT_HOUR * HOUR_MS - MOST_AHEAD_MS
const OPEN_FOR_MS = MOST_AHEAD_MS + MOST_BEHIND_MS + GRACE_HOURS * HOUR_MS

/** A week up to Sunday 09:00. */
type Week = Span & { readonly sunday: string }

/** On Sunday morning, where each Member is, they hear how the Page did. */
export function passWeeklySummaries(service: Service): void {
  const { store, now } = service
  if ((now() - FIRST_OPEN_MS) % (7 * DAY_MS) >= OPEN_FOR_MS) return
  for (const { id: pageId, timeZone } of store.list(pages, {})) {
    eachAlone(store.list(members, { pageId }), ({ personId, joinedAt }) => {
      const week = weekToSumUp(now(), timeZoneOfPerson(store, personId) ?? timeZone)
      if (week && joinedAt < week.until) sumUp(service, pageId, personId, week)
    })
  }
}

/** The week whose summary is due in a time zone, or still is after an outage. */
export function weekToSumUp(now: number, timeZone: string): Week | undefined {
  const { day, minutes } = clockInZone(now, timeZone)
  const hoursLate = minutes / 60 - GOES_OUT_HOUR
  if (weekdayOf(day) !== SUNDAY || hoursLate < 0 || hoursLate >= GRACE_HOURS) return undefined
  const from = instantOnClock(timeZone, addDays(day, -7), GOES_OUT_AT)
  return { sunday: day, from, until: instantOnClock(timeZone, day, GOES_OUT_AT) }
}

/** Once for each Sunday, also for somebody who flies back into it. */
function sumUp(service: Service, pageId: string, personId: string, week: Week): void {
  const { store } = service
  const about = week.sunday
  if (store.count(notifications, { personId, pageId, event: EVENT, about }) > 0) return
  const detail = spanLine(service, pageId, null, week)
  store.transaction(() => notify(service, { event: EVENT, pageId, to: [personId], about, detail }))
}

/** What became of the Posts of a Page, or of one of its Pipelines, as `weekLineWords` reads it. */
export function spanLine(service: Service, pageId: string, pipelineId: string | null, span: Span): string {
  const asked = { platform: 'all', pipeline: pipelineId, tab: 'all' } as const
  const entries = publishedIn(service, pageId, asked, span)
  const published = postCount(entries)
  const views = countCell(
    entries.flatMap(({ reached }) => reached),
    'views',
  ).value
  // A Post that failed on some of its Channels went out on the others, be it in an earlier span.
  const wentOut = (postId: string) => service.store.count(postChannels, { postId, state: 'published' }) > 0
  const ended = (state: 'expired' | 'failed') =>
    service.store
      .list(posts, { pageId, state, trial: false, ...(pipelineId !== null && { pipelineId }) })
      .filter(({ since, deleted }) => !deleted && since >= span.from && since < span.until)
      .filter(({ id }) => !wentOut(id)).length
  const [expired, failed] = [ended('expired'), ended('failed')]
  return [
    published === 0 ? 'Nothing published' : `${published} ${published === 1 ? 'Post' : 'Posts'} published`,
    views !== null && `${formatCount(views)} ${views === 1 ? 'view' : 'views'}`,
    expired > 0 && `${expired} Expired`,
    failed > 0 && `${failed} Failed`,
  ]
    .filter(Boolean)
    .join(' · ')
}
