import { DEFAULT_FEED_TAB, type FeedTab } from '../calendar/feed-tabs.ts'
import {
  fieldsOf,
  isCount,
  isNotNegative,
  isRecord,
  isShare,
  isText,
  type ReadResult,
} from '../core/parsed.ts'
import {
  type HeadlineChange,
  isStatsPeriod,
  isStatsPlatform,
  matchesRequest,
  type PageStatsRequest,
  readHeadlineChange,
  type StatsAsk,
  wrongStats,
} from './stats-headline.ts'

const NOT_BY_PIPELINE = 'The answer is not the By Pipeline of {what}.'

/** How one Pipeline's Posts did. */
export type StatsPipelineRow = {
  readonly pipelineId: string
  readonly name: string
  /** Whether it does not post to the platform that was asked for. */
  readonly off: boolean
  readonly posts: number
  readonly views: number | null
  readonly engagement: number | null
  readonly change: HeadlineChange | null
  /** Why there is no Engagement rate. */
  readonly why: string | null
  /** How much of its Stories was skipped. */
  readonly skipped: number | null
  /** How wide its bar is, of 1. */
  readonly share: number
  readonly best: { readonly postId: string; readonly title: string } | null
}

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
  return pipelines.length === given?.length
    ? { ok: true, value: { pageId, days, platform, tab, pipelines } }
    : wrongStats(NOT_BY_PIPELINE, 'Pipelines it can draw')
}

function readRow(value: unknown, tab: FeedTab): StatsPipelineRow | undefined {
  const {
    pipelineId,
    name,
    off,
    posts,
    share,
    views,
    engagement,
    why,
    skipped = null,
    ...rest
  } = fieldsOf(value)
  const change = readHeadlineChange(rest.change)
  const best = readBest(rest.best)
  if (!isText(pipelineId) || !isText(name) || typeof off !== 'boolean' || !isCount(posts)) return undefined
  if (!isShare(share) || !(skipped === null || isShare(skipped))) return undefined
  if (!(views === null || isCount(views)) || !isRateOrNull(engagement)) return undefined
  if (!(why === null || isText(why)) || change === undefined || best === undefined) return undefined
  const row = { pipelineId, name, off, posts, views, engagement, change, why, skipped, share, best }
  return fitsTogether(row, tab) ? row : undefined
}

function fitsTogether(row: StatsPipelineRow, tab: FeedTab): boolean {
  const { posts, engagement, why, best } = row
  if (posts === 0 ? best !== null : row.off) return false
  if (engagement === null && row.change !== null) return false
  if (tab === 'stories') return engagement === null && why === null && best === null
  return row.skipped === null && (why !== null) === (engagement === null && posts > 0)
}

function readBest(value: unknown): StatsPipelineRow['best'] | undefined {
  if (value === null) return null
  const { postId, title } = fieldsOf(value)
  return isText(postId) && isText(title) ? { postId, title } : undefined
}

function isRateOrNull(value: unknown): value is number | null {
  return value === null || isNotNegative(value)
}
