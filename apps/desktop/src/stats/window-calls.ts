/*
 * Declares the named calls by which the Stats screen asks for its figures, pairing each channel
 * with its argument tuple and answer type. The arguments stand in the order of the `StatsSource`
 * methods, except that `pipelines` has a Pipeline in fourth place, which moves its tab to fifth.
 */
import type { FeedTab } from '@vellora/records/calendar/feed-tabs.ts'
import type { BestTimesMap } from '@vellora/records/stats/best-times-map.ts'
import type { StatsPeriod, StatsPlatform, StatsView } from '@vellora/records/stats/stats-headline.ts'
import type { StatsPipelines } from '@vellora/records/stats/stats-pipelines.ts'
import type { StatsPosts, StatsTop } from '@vellora/records/stats/stats-posts.ts'
import { tryCall } from '@vellora/records/window/window-call.ts'

/**
 * Only the position counts; the labels are for the reader.
 */
type Period = [pageId: string, days: StatsPeriod, platform: StatsPlatform]
type Choices = [...Period, pipeline: string | null, tab: FeedTab]

/** The Stats screen's calls. */
export const STATS_CHANNELS = {
  headline: tryCall<Choices, StatsView>('stats:headline'),
  /** The whole table, or only its top. */
  posts: tryCall<[...Choices, top?: StatsTop], StatsPosts>('stats:posts'),
  bestTimes: tryCall<
    [...Period, pipeline: string | null],
    { readonly pageId: string; readonly map: BestTimesMap }
  >('stats:best-times'),
  /** Always the whole Page's: the Pipeline's place is ignored. */
  pipelines: tryCall<Choices, StatsPipelines>('stats:pipelines'),
}
