/*
 * Builds the reads behind a Page's statistics, each a GET to an address under
 * `/pages/{pageId}/stats`. Every method packs its arguments into one `Asked` object and passes it
 * to the shared `read`, along with the tail of the route, a name for messages and the reader for
 * the body. `queryOf` turns that same object into the query string, and the reader receives it
 * next to the body, so an answer can be held against what was asked. Nothing is kept between
 * calls.
 */
import { DEFAULT_FEED_TAB, type FeedTab } from '@vellora/records/calendar/feed-tabs.ts'
import type { ReadResult } from '@vellora/records/core/parsed.ts'
import { type BestTimesMap, readBestTimesView } from '@vellora/records/stats/best-times-map.ts'
import {
  readStatsView,
  type StatsPeriod,
  type StatsPlatform,
  type StatsView,
} from '@vellora/records/stats/stats-headline.ts'
import { readStatsPipelines, type StatsPipelines } from '@vellora/records/stats/stats-pipelines.ts'
import { readStatsPosts, type StatsPosts, type StatsTop } from '@vellora/records/stats/stats-posts.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls, PAGE_GONE } from '../session/online-calls.ts'
import { mayReadLater } from '../session/unreadable-answer.ts'

/** How a Page's published Posts did; a Pipeline of null stands for all. */
export type StatsSource = {
  readonly headline: (
    pageId: string,
    days: StatsPeriod,
    platform: StatsPlatform,
    pipeline: string | null,
    tab?: FeedTab,
  ) => Promise<StatsView>
  readonly posts: (
    pageId: string,
    days: StatsPeriod,
    platform: StatsPlatform,
    pipeline: string | null,
    tab?: FeedTab,
    top?: StatsTop,
  ) => Promise<StatsPosts>
  readonly bestTimes: (
    pageId: string,
    days: StatsPeriod,
    platform: StatsPlatform,
    pipeline: string | null,
  ) => Promise<{ readonly pageId: string; readonly map: BestTimesMap }>
  readonly pipelines: (
    pageId: string,
    days: StatsPeriod,
    platform: StatsPlatform,
    tab?: FeedTab,
  ) => Promise<StatsPipelines>
}

/**
 * `pageId` goes into the path and the other fields into the query. `pipeline` may be missing as
 * well as null, because the read by Pipeline never narrows to one.
 */
type Asked = {
  readonly pageId: string
  readonly days: StatsPeriod
  readonly platform: StatsPlatform
  readonly pipeline?: string | null
  readonly tab?: FeedTab
  readonly top?: StatsTop | undefined
}

export function onlineStats(dependencies: SourceDependencies): StatsSource {
  const online = onlineCalls(dependencies)

  // `Asking` is inferred from each call's own object, so a reader can require a field that is
  // optional in `Asked`, such as `tab`.
  async function read<Asking extends Asked, Value>(
    route: string,
    asked: Asking,
    name: string,
    reader: (body: unknown, asked: Asking) => ReadResult<Value>,
  ): Promise<Value> {
    const call = {
      method: 'GET',
      path: `/pages/${asked.pageId}/stats${route}?${queryOf(asked)}`,
      what: 'read Stats',
      forbidden: 'Only a Member of the Page can read its Stats',
      refusals: { 404: PAGE_GONE },
    }
    // The name ends up in the middle of a phrase: 'Post table' becomes "the Post table of this
    // Page".
    return online.read(call, body => reader(body, asked), mayReadLater(`the ${name} of this Page`))
  }

  return {
    // The default tab is filled in before the request is built, so the query and the reader see
    // the same one.
    headline: (pageId, days, platform, pipeline, tab = DEFAULT_FEED_TAB) =>
      read('', { pageId, days, platform, pipeline, tab }, 'Stats', readStatsView),
    posts: (pageId, days, platform, pipeline, tab = DEFAULT_FEED_TAB, top) =>
      read('/posts', { pageId, days, platform, pipeline, tab, top }, 'Post table', readStatsPosts),
    bestTimes: (pageId, days, platform, pipeline) =>
      read('/best-times', { pageId, days, platform, pipeline }, 'Best times', readBestTimesView),
    pipelines: (pageId, days, platform, tab = DEFAULT_FEED_TAB) =>
      read('/pipelines', { pageId, days, platform, tab }, 'By Pipeline', readStatsPipelines),
  }
}

/**
 * Spreading null or undefined adds no key, so a Pipeline of null sends no `pipeline` parameter at
 * all. A `top` with 5 rows adds `top`, `direction` and `rows=5`; the three go together or not at
 * all.
 */
function queryOf({ days, platform, pipeline, tab, top }: Asked): URLSearchParams {
  return new URLSearchParams({
    days: String(days),
    platform,
    ...(pipeline && { pipeline }),
    ...(tab && { tab }),
    ...(top && { top: top.column, direction: top.direction, rows: String(top.rows) }),
  })
}
