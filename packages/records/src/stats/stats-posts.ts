import { DEFAULT_FEED_TAB, type FeedTab } from '../calendar/feed-tabs.ts'
import { PLATFORMS, type Platform } from '../channels/channel.ts'
import {
  fieldsOf,
  isCount,
  isNumber,
  isOneOf,
  isRecord,
  isText,
  isTime,
  isWholeBetween,
  type ReadResult,
} from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { normalizeTimeZone } from '../people/page.ts'
import { isPipelineFormat, type PipelineFormat } from '../posts/pipeline-format.ts'
import {
  type PostCoverRef,
  type PostPicturesRef,
  readPostCoverRef,
  readPostPicturesRef,
} from '../posts/post-thumbnail.ts'
import { isStillCounting } from './stat-readings.ts'
import {
  formatHeadlineValue,
  isStatsPeriod,
  isStatsPlatform,
  matchesRequest,
  type PageStatsRequest,
  type StatsAsk,
  wrongStats,
} from './stats-headline.ts'

export const STATS_POST_COLUMNS = ['views', 'likes', 'comments', 'shares', 'saves', 'engagement'] as const
export const STORY_ONLY_COLUMNS = ['replies', 'follows', 'skipped'] as const
type PostColumn = (typeof STATS_POST_COLUMNS)[number]
type StoryColumn = (typeof STORY_ONLY_COLUMNS)[number]
export type StatsColumn = PostColumn | StoryColumn

/** A number, or why there is none. */
export type StatsCell =
  { readonly value: number; readonly why: null } | { readonly value: null; readonly why: string }

export type StatsCells = {
  readonly cells: Readonly<Record<PostColumn, StatsCell>>
  /** What only Stories count. */
  readonly storyCells?: Readonly<Record<StoryColumn, StatsCell>>
}

export type StatsPostPlatform = StatsCells & { readonly platform: Platform; readonly watch: StatsCell }

export type StatsPostRow = StatsCells & {
  readonly postId: string
  readonly title: string
  readonly pipelineId: string
  readonly pipelineName: string
  readonly publishedAt: string
  /** When it went out on the last of its platforms. */
  readonly latestPublishedAt: string
  readonly story?: true
  readonly sharedFromReel?: true
  readonly format?: PipelineFormat
  readonly platforms: readonly StatsPostPlatform[]
  readonly cover?: PostCoverRef
  readonly pictures?: PostPicturesRef
}

/** What a row is ranked by. */
export type RankedStatsPost = StatsCells &
  Pick<StatsPostRow, 'postId' | 'publishedAt' | 'latestPublishedAt' | 'story' | 'sharedFromReel'>

export type StatsPosts = StatsAsk & {
  readonly pageId: string
  readonly timeZone: string
  readonly posts: readonly StatsPostRow[]
  /** Where only the first rows of an order were asked for: how many follow, and the highest rate of all. */
  readonly top?: StatsTop & { readonly more: number; readonly bestRate: number }
}

export type StatsSort = { readonly column: StatsColumn; readonly direction: 'asc' | 'desc' }

/** Asks for no more than the first rows of an order. */
export type StatsTop = StatsSort & { readonly rows: number }

export const DEFAULT_POST_SORT: StatsSort = { column: 'engagement', direction: 'desc' }

export const STILL_COUNTING_NOTE =
  'Published under 3 days ago. Some platforms report numbers late, so these may still change.'

const MOST_TOP_ROWS = 100

const NOT_THE_TABLE = 'The answer is not the Post table of {what}.'

export function formatStatsPostCell(column: StatsColumn, value: number): string {
  return formatHeadlineValue(column === 'engagement' || column === 'skipped' ? 'rate' : 'count', value)
}

export function isStatsTop(value: unknown): value is StatsTop {
  const { column, direction, rows } = fieldsOf(value)
  return (
    isOneOf([...STATS_POST_COLUMNS, ...STORY_ONLY_COLUMNS], column) &&
    isOneOf(['asc', 'desc'], direction) &&
    isWholeBetween(rows, 1, MOST_TOP_ROWS)
  )
}

/** The table of a Page's published Posts. */
export function readStatsPosts(body: unknown, asked: PageStatsRequest): ReadResult<StatsPosts> {
  if (!isRecord(body) || body.pageId !== asked.pageId) return wrongStats(NOT_THE_TABLE, 'this Page')
  const isAsked = matchesRequest(body, asked, ['days', 'platform', 'pipeline', 'tab'])
  if (!isStatsPeriod(body.days) || !isStatsPlatform(body.platform) || !isAsked) {
    return wrongStats(NOT_THE_TABLE, 'the period, platform, tab and Pipeline that were asked for')
  }
  const timeZone = normalizeTimeZone(body.timeZone)
  if (timeZone === undefined || !Array.isArray(body.posts)) {
    return wrongStats(NOT_THE_TABLE, 'a Page with a clock')
  }
  const posts = Array.from(body.posts, readRow).filter(row => row !== undefined)
  if (posts.length < body.posts.length) return wrongStats(NOT_THE_TABLE, 'Posts it can draw')
  const { pageId, days, platform, pipeline = null, tab = DEFAULT_FEED_TAB } = asked
  if (!posts.every(row => isOnTab(row, tab))) {
    return wrongStats(NOT_THE_TABLE, 'Posts of the tab that was asked for')
  }
  const { more, bestRate } = fieldsOf(body.top)
  const top = isStatsTop(body.top) &&
    isCount(more) &&
    isNumber(bestRate) && { top: { ...body.top, more, bestRate } }
  return { ok: true, value: { pageId, days, platform, pipeline, tab, timeZone, posts, ...top } }
}

export function cellOf({ cells, storyCells }: StatsCells, column: StatsColumn): StatsCell {
  if (!isOneOf(STORY_ONLY_COLUMNS, column)) return cells[column]
  return storyCells?.[column] ?? { value: null, why: t('Only Stories have this number.') }
}

/** The highest Engagement rate; 0 where there is none. */
export function bestRateOf(rows: readonly Pick<StatsCells, 'cells'>[]): number {
  return rows.reduce((most, { cells }) => Math.max(most, cells.engagement.value ?? 0), 0)
}

/** A Reel and its Story copy are one Post in two rows. */
export function statsPostRowKey({
  postId,
  sharedFromReel,
}: Pick<StatsPostRow, 'postId' | 'sharedFromReel'>): string {
  return sharedFromReel ? `${postId}/story` : postId
}

/** The rows by a column. Those without a number come last either way. */
export function sortStatsPosts<Row extends RankedStatsPost>(
  rows: readonly Row[],
  { column, direction }: StatsSort,
): readonly Row[] {
  const sign = direction === 'desc' ? -1 : 1
  return rows.toSorted((one, other) => {
    const value = cellOf(one, column).value
    const otherValue = cellOf(other, column).value
    if (value === otherValue) return newestFirst(one, other)
    if (value === null) return 1
    return otherValue === null ? -1 : sign * (value - otherValue)
  })
}

export function isStatsPostStillCounting(
  { latestPublishedAt, story }: Pick<StatsPostRow, 'latestPublishedAt' | 'story'>,
  now: number,
): boolean {
  return isStillCounting(latestPublishedAt, now, story === true)
}

/** The Post with the highest Engagement rate among those whose numbers stand. */
export function bestStatsPost<Row extends RankedStatsPost>(
  rows: readonly Row[],
  now: number,
): Row | undefined {
  const counted = rows.filter(row => !isStatsPostStillCounting(row, now))
  return sortStatsPosts(counted, DEFAULT_POST_SORT).find(({ cells }) => cells.engagement.value !== null)
}

function newestFirst(one: RankedStatsPost, other: RankedStatsPost): number {
  const later = Date.parse(other.publishedAt) - Date.parse(one.publishedAt)
  return later || (statsPostRowKey(one) < statsPostRowKey(other) ? -1 : 1)
}

function isOnTab({ story }: StatsPostRow, tab: FeedTab): boolean {
  return tab === 'all' || (tab === 'stories') === (story === true)
}

function readRow(value: unknown): StatsPostRow | undefined {
  if (!isRecord(value) || !Array.isArray(value.platforms)) return undefined
  const { postId, title, pipelineId, pipelineName, publishedAt, latestPublishedAt, sharedFromReel } = value
  if (!isText(postId) || !isText(title) || !isText(pipelineId) || !isText(pipelineName)) return undefined
  if (!isTime(publishedAt) || !isTime(latestPublishedAt)) return undefined
  const isStory = value.story === true
  const isCopy = sharedFromReel === true
  const cells = readRowCells(value, isStory)
  const platforms = Array.from(value.platforms, each => readPlatform(each, isStory)).filter(
    platform => platform !== undefined,
  )
  if (!cells || platforms.length < value.platforms.length) return undefined
  if (Date.parse(latestPublishedAt) < Date.parse(publishedAt)) return undefined
  if (sharedFromReel !== undefined && !(isCopy && isStory)) return undefined
  const cover = readPostCoverRef(value.cover)
  const pictures = readPostPicturesRef(value.pictures)
  return {
    postId,
    title,
    pipelineId,
    pipelineName,
    publishedAt,
    latestPublishedAt,
    ...(isStory && { story: true }),
    ...(isCopy && { sharedFromReel }),
    ...(isPipelineFormat(value.format) && { format: value.format }),
    ...cells,
    platforms,
    ...(cover && { cover }),
    ...(pictures && { pictures }),
  }
}

function readPlatform(value: unknown, isStory: boolean): StatsPostPlatform | undefined {
  const fields = fieldsOf(value)
  const cells = readRowCells(fields, isStory)
  const watch = readCell(fields.watch)
  return isOneOf(PLATFORMS, fields.platform) && cells && watch
    ? { platform: fields.platform, ...cells, watch }
    : undefined
}

/** The cells of a row or of one of its platforms; exactly a Story has Story cells. */
function readRowCells(
  { cells, storyCells }: Readonly<Record<string, unknown>>,
  isStory: boolean,
): StatsCells | undefined {
  const usual = readCells(cells, STATS_POST_COLUMNS)
  if (!isStory) return usual && storyCells === undefined ? { cells: usual } : undefined
  const ofStory = readCells(storyCells, STORY_ONLY_COLUMNS)
  return usual && ofStory && { cells: usual, storyCells: ofStory }
}

function readCells<Column extends string>(
  value: unknown,
  columns: readonly Column[],
): Readonly<Record<Column, StatsCell>> | undefined {
  const fields = fieldsOf(value)
  const cells = Object.fromEntries(columns.map(column => [column, readCell(fields[column])]))
  return hasCells(cells, columns) ? cells : undefined
}

function hasCells<Column extends string>(
  cells: Readonly<Record<string, StatsCell | undefined>>,
  columns: readonly Column[],
): cells is Readonly<Record<Column, StatsCell>> {
  return columns.every(column => cells[column] !== undefined)
}

function readCell(cell: unknown): StatsCell | undefined {
  const { value, why } = fieldsOf(cell)
  if (isNumber(value) && why === null) return { value, why }
  return value === null && isText(why) ? { value, why } : undefined
}
