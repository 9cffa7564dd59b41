import { clockInZone, DAY_MS, weekdayOf } from '@vellora/records/core/calendar-days.ts'
import { momentsBetween, nextChannelSlots } from '@vellora/records/pipelines/cadence/slots.ts'
import {
  BEST_TIMES_BEST,
  BEST_TIMES_LAST_HOUR,
  BEST_TIMES_LEVELS,
  type BestTimesMap,
} from '@vellora/records/stats/best-times-map.ts'
import { type StatsAsk, statsWindows } from '@vellora/records/stats/stats-headline.ts'
import type { Service } from '../../base/service-context.ts'
import type { Page } from '../pages.ts'
import { channelsOf, pipelinesOf, slotPlanOf } from '../pipelines.ts'
import { engagementCell, publishedIn } from './stats.ts'

/** The map begins no later than this hour, so that it looks the same for most Pages. */
const LATEST_FIRST_HOUR = 6
const WEEK_MS = 7 * DAY_MS

type Ask = Pick<StatsAsk, 'days' | 'platform' | 'pipeline'>

/** How the Posts of each hour of the week did, on the Page's clock. */
export function bestTimesMap(
  service: Service,
  page: Page,
  ask: Ask,
): Pick<BestTimesMap, 'firstHour' | 'posts' | 'rows'> {
  const { current } = statsWindows(service.now(), ask.days)
  const hourOf = (at: string) => {
    const { day, minutes } = clockInZone(at, page.timeZone)
    return `${weekdayOf(day)} ${Math.floor(minutes / 60)}`
  }
  const entries = publishedIn(service, page.id, { ...ask, tab: 'feed' }, current)
  const posts = Map.groupBy(entries, ({ publishedAt }) => hourOf(publishedAt))
  const slots = Map.groupBy(slotsOf(service, page, ask), ({ at }) => hourOf(at))
  const rates = new Map(
    [...posts].flatMap(([hour, those]) => {
      const { value } = engagementCell(those.flatMap(({ reached }) => reached))
      return value === null ? [] : [[hour, value]]
    }),
  )
  const ranked = [...rates].toSorted((one, other) => other[1] - one[1]).map(([hour]) => hour)
  const highest = rates.get(ranked[0] ?? '') ?? 0
  const hours = [...posts.keys(), ...slots.keys()].map(key => Number(key.split(' ')[1]))
  const firstHour = Math.min(LATEST_FIRST_HOUR, ...hours)

  const cellAt = (weekday: number, hour: number) => {
    const key = `${weekday} ${hour}`
    const rate = rates.get(key) ?? null
    const place = ranked.indexOf(key)
    const share = rate === null || highest === 0 ? 0 : rate / highest
    return {
      weekday,
      hour,
      posts: posts.get(key)?.length ?? 0,
      rate,
      level: rate === null ? null : Math.min(BEST_TIMES_LEVELS - 1, Math.floor(share * BEST_TIMES_LEVELS)),
      rank: place >= 0 && place < BEST_TIMES_BEST ? place + 1 : null,
      slots: [...new Set(slots.get(key)?.map(({ name }) => name))],
    }
  }
  const length = BEST_TIMES_LAST_HOUR + 1 - firstHour
  const rows = Array.from({ length: 7 }, (_, weekday) =>
    Array.from({ length }, (__, place) => cellAt(weekday, firstHour + place)),
  )
  return { firstHour, posts: entries.length, rows }
}

/** When the Slots of a week go out first on the Channels asked for, by the names of their Pipelines. */
function slotsOf({ store, now }: Service, { id: pageId }: Page, { platform, pipeline }: Ask) {
  const [from, until] = [now(), now() + WEEK_MS]
  return pipelinesOf(store, pageId)
    .filter(({ id, state }) => state === 'live' && (pipeline === null || pipeline === id))
    .flatMap(each => {
      const asked = channelsOf(store, each).filter(
        channel => platform === 'all' || channel.platform === platform,
      )
      if (asked.length === 0) return []
      const plan = { ...slotPlanOf(store, each), channelIds: asked.map(({ id }) => id) }
      const { length } = momentsBetween(plan, from, until)
      return nextChannelSlots(plan, from, length).flatMap(({ channels }) => {
        const [at] = channels.map(channel => channel.at).sort()
        return at === undefined ? [] : [{ at, name: each.name }]
      })
    })
}
