/*
 * Reads the answer that compares a Page's Pipelines with each other. The request is checked first,
 * with the helpers of the headline reader, and then each row is read by its fields and tested for
 * numbers that contradict each other on the asked tab. One bad row refuses the whole table, so no
 * Pipeline goes missing unseen.
 */
import { DEFAULT_FEED_TAB, type FeedTab } from '../calendar/feed-tabs.ts'
import {
  fieldsOf,
  isBoolean,
  isCount,
  isNotNegative,
  isRecord,
  isShare,
  isText,
  type ReadResult,
} from '../core/parsed.ts'
import { by, orNull, type Read, readerOf } from '../core/shape.ts'
import {
  isStatsPeriod,
  isStatsPlatform,
  matchesRequest,
  type PageStatsRequest,
  readHeadlineChange,
  type StatsAsk,
  wrongStats,
} from './stats-headline.ts'

const NOT_BY_PIPELINE = 'The answer is not the By Pipeline of {what}.'

const readRowFields = readerOf({
  pipelineId: isText,
  name: isText,
  /** Whether it does not post to the platform that was asked for. */
  off: isBoolean,
  posts: isCount,
  views: orNull(isCount),
  engagement: orNull(isNotNegative),
  change: orNull(by(readHeadlineChange)),
  /** Why there is no Engagement rate. */
  why: orNull(isText),
  /** How much of its Stories was skipped. */
  skipped: orNull(isShare),
  /** How wide its bar is, of 1. */
  share: isShare,
  best: orNull(by(readerOf({ postId: isText, title: isText }))),
})
/** How one Pipeline's Posts did. */
export type StatsPipelineRow = Read<typeof readRowFields>

export type StatsPipelines = Pick<StatsAsk, 'days' | 'platform' | 'tab'> & {
  readonly pageId: string
  readonly pipelines: readonly StatsPipelineRow[]
}

export function readStatsPipelines(
  body: unknown,
  asked: Omit<PageStatsRequest, 'pipeline'>,
): ReadResult<StatsPipelines> {
  if (!isRecord(body) || body.pageId !== asked.pageId) return wrongStats(NOT_BY_PIPELINE, 'this Page')
  const isAsked = matchesRequest(body, asked, ['days', 'platform', 'tab'])
  if (!isStatsPeriod(body.days) || !isStatsPlatform(body.platform) || !isAsked) {
    return wrongStats(NOT_BY_PIPELINE, 'the period, platform and tab that were asked for')
  }
  const { pageId, days, platform, tab = DEFAULT_FEED_TAB } = asked
  const given: readonly unknown[] | undefined = Array.isArray(body.pipelines) ? body.pipelines : undefined
  const pipelines = Array.from(given ?? [], row => readRow(row, tab)).filter(row => row !== undefined)
  // Without a list the length is undefined and nothing equals it, so the answer is refused; an
  // empty list is read as a Page with no rows.
  return pipelines.length === given?.length
    ? { ok: true, value: { pageId, days, platform, tab, pipelines } }
    : wrongStats(NOT_BY_PIPELINE, 'Pipelines it can draw')
}

function readRow(value: unknown, tab: FeedTab): StatsPipelineRow | undefined {
  // The null comes before the spread, so a row may leave out `skipped`, and a given value still
  // wins.
  const row = readRowFields({ skipped: null, ...fieldsOf(value) })
  return row && fitsTogether(row, tab) ? row : undefined
}

function fitsTogether(row: StatsPipelineRow, tab: FeedTab): boolean {
  const { posts, engagement, why, best } = row
  // Without Posts there can be no best one, and a Pipeline with Posts cannot be off.
  if (posts === 0 ? best !== null : row.off) return false
  if (engagement === null && row.change !== null) return false
  if (tab === 'stories') return engagement === null && why === null && best === null
  // Outside Stories, a reason is due exactly when there are Posts but no rate: 2 Posts and no rate
  // need one, 0 Posts and no rate must not have one.
  return row.skipped === null && (why !== null) === (engagement === null && posts > 0)
}
