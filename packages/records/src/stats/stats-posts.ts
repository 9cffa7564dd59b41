/*
 * Reads the table of published Posts and puts its rows in order. readStatsPosts checks the
 * request, the time zone, each row and then the tab, and refuses the whole table at the first
 * thing that fails. In each row a cell holds either a number or the reason why there is none, and
 * the sorting relies on that to put empty cells last. The best Post comes from the same sorting,
 * after the Posts whose numbers may still change are taken out.
 */
import { DEFAULT_FEED_TAB, type FeedTab } from '../calendar/feed-tabs.ts'
import { PLATFORMS, type Platform } from '../channels/channel.ts'
import {
  type Fields,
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
import { by, oneOf, optional, type Read, readable, readerOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { normalizeTimeZone } from '../people/page.ts'
import { isPipelineFormat } from '../posts/pipeline-format.ts'
import { readPostCoverRef, readPostPicturesRef } from '../posts/post-thumbnail.ts'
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
export type StatsColumn = (typeof STATS_POST_COLUMNS | typeof STORY_ONLY_COLUMNS)[number]

/** A number, or why there is none. */
export type StatsCell =
  { readonly value: number; readonly why: null } | { readonly value: null; readonly why: string }

/**
 * Runs while the module loads, before the body of readCell further down; that works because a
 * function declaration is hoisted, and a const in its place would fail here.
 */
const cell = by(readCell)
const readCells = readerOf({
  views: cell,
  likes: cell,
  comments: cell,
  shares: cell,
  saves: cell,
  engagement: cell,
})
const readStoryCells = readerOf({ replies: cell, follows: cell, skipped: cell })

export type StatsCells = {
  readonly cells: Read<typeof readCells>
  /** What only Stories count. */
  readonly storyCells?: Read<typeof readStoryCells>
}

export type StatsPostPlatform = StatsCells & { readonly platform: Platform; readonly watch: StatsCell }

/**
 * The two flags are either true or left out, so false is refused; the rules that tie them together
 * are in readRow.
 */
const readRowFacts = readerOf({
  postId: isText,
  title: isText,
  pipelineId: isText,
  pipelineName: isText,
  publishedAt: isTime,
  /** When it went out on the last of its platforms. */
  latestPublishedAt: isTime,
  story: optional(oneOf([true])),
  sharedFromReel: optional(oneOf([true])),
  format: optional(isPipelineFormat),
  cover: optional(by(readPostCoverRef)),
  pictures: optional(by(readPostPicturesRef)),
})
export type StatsPostRow = StatsCells &
  Read<typeof readRowFacts> & { readonly platforms: readonly StatsPostPlatform[] }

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

/**
 * Tests all three parts, since the rows must be a whole number from 1 to 100 and the column may
 * also be one that only Stories have.
 */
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
  // Unreadable rows are dropped and then missed in the count, so a single one refuses the table:
  // 20 sent and 19 read is a failure.
  const posts = Array.from(body.posts, readRow).filter(row => row !== undefined)
  if (posts.length < body.posts.length) return wrongStats(NOT_THE_TABLE, 'Posts it can draw')
  const { pageId, days, platform, pipeline = null, tab = DEFAULT_FEED_TAB } = asked
  if (!posts.every(row => isOnTab(row, tab))) {
    return wrongStats(NOT_THE_TABLE, 'Posts of the tab that was asked for')
  }
  const { more, bestRate } = fieldsOf(body.top)
  // Unlike the rows, an incomplete `top` does not refuse the answer: the chain ends in false, and
  // spreading false adds no field.
  const top = isStatsTop(body.top) &&
    isCount(more) &&
    isNumber(bestRate) && { top: { ...body.top, more, bestRate } }
  return { ok: true, value: { pageId, days, platform, pipeline, tab, timeZone, posts, ...top } }
}

export function cellOf({ cells, storyCells }: StatsCells, column: StatsColumn): StatsCell {
  if (!isOneOf(STORY_ONLY_COLUMNS, column)) return cells[column]
  // A Reel has no Story cells at all, so its column gets a reason here and it can still be sorted
  // and drawn beside Stories.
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
  // Both rows carry the same postId, so the Post 'reel' has the keys 'reel' and 'reel/story'; by
  // postId alone the two could not be told apart.
  return sharedFromReel ? `${postId}/story` : postId
}

/** The rows by a column. Those without a number come last either way. */
export function sortStatsPosts<Row extends RankedStatsPost>(
  rows: readonly Row[],
  { column, direction }: StatsSort,
): readonly Row[] {
  const sign = direction === 'desc' ? -1 : 1
  // Works on a copy, so the caller's rows keep their order.
  return rows.toSorted((one, other) => {
    const value = cellOf(one, column).value
    const otherValue = cellOf(other, column).value
    // Two rows without a number are equal as well, so they too are ordered newest first. This must
    // come before the null tests, which take it that only one side is null.
    if (value === otherValue) return newestFirst(one, other)
    if (value === null) return 1
    // The sign turns only the difference of two numbers: falling, 0.5 against 0.2 gives about
    // -0.3, so 0.5 goes first. The null results have no sign, which keeps those rows last in both
    // directions.
    return otherValue === null ? -1 : sign * (value - otherValue)
  })
}

export function isStatsPostStillCounting(
  { latestPublishedAt, story }: Pick<StatsPostRow, 'latestPublishedAt' | 'story'>,
  now: number,
): boolean {
  // The age runs from the last platform that the Post went out on, not the first, and Stories are
  // told apart because they have a limit of their own.
  return isStillCounting(latestPublishedAt, now, story === true)
}

/** The Post with the highest Engagement rate among those whose numbers stand. */
export function bestStatsPost<Row extends RankedStatsPost>(
  rows: readonly Row[],
  now: number,
): Row | undefined {
  const counted = rows.filter(row => !isStatsPostStillCounting(row, now))
  // The first row can lack a rate only if all do, as those sort last; then nothing is found and
  // the result is undefined.
  return sortStatsPosts(counted, DEFAULT_POST_SORT).find(({ cells }) => cells.engagement.value !== null)
}

function newestFirst(one: RankedStatsPost, other: RankedStatsPost): number {
  const later = Date.parse(other.publishedAt) - Date.parse(one.publishedAt)
  // Equal times give 0 and fall through to the key, so the order does not hang on how the rows
  // arrived.
  return later || (statsPostRowKey(one) < statsPostRowKey(other) ? -1 : 1)
}

function isOnTab({ story }: StatsPostRow, tab: FeedTab): boolean {
  // All takes everything; otherwise the row's kind and the tab must agree, so a Story on Feed
  // compares true with false and is out.
  return tab === 'all' || (tab === 'stories') === (story === true)
}

function readRow(value: unknown): StatsPostRow | undefined {
  // The raw sharedFromReel is kept apart for the test below, which must tell a flag that was left
  // out from one that was sent.
  const { platforms: listed, sharedFromReel, ...given } = fieldsOf(value)
  const facts = readRowFacts(value)
  if (!facts || !Array.isArray(listed)) return undefined
  const isStory = facts.story === true
  const cells = readRowCells(given, isStory)
  const platforms = readable(listed, each => readPlatform(each, isStory))
  if (!cells || platforms.length < listed.length) return undefined
  // The last platform cannot come before the first; equal times are right for a Post that went out
  // everywhere at once.
  if (Date.parse(facts.latestPublishedAt) < Date.parse(facts.publishedAt)) return undefined
  // Only a Story can be a copy of a Reel, so the flag on any other row refuses it.
  if (sharedFromReel !== undefined && !(facts.sharedFromReel && isStory)) return undefined
  return { ...facts, ...cells, platforms }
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
function readRowCells({ cells, storyCells }: Fields, isStory: boolean): StatsCells | undefined {
  const usual = readCells(cells)
  // Story cells on something that is no Story are refused, not ignored, so that a wrongly marked
  // row does not slip through.
  if (!isStory) return usual && storyCells === undefined ? { cells: usual } : undefined
  const ofStory = readStoryCells(storyCells)
  return usual && ofStory && { cells: usual, storyCells: ofStory }
}

function readCell(cell: unknown): StatsCell | undefined {
  const { value, why } = fieldsOf(cell)
  // A number must come with a null reason and a null with a text, so a cell with both or neither
  // is refused. Zero is a number and needs no reason.
  if (isNumber(value) && why === null) return { value, why }
  return value === null && isText(why) ? { value, why } : undefined
}
