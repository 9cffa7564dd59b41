/*
 * Reads an answer that holds the map of a week's hours and refuses it whole if any part is off.
 * The view is matched to the request first, then the week, its days and their cells are read from
 * the outside in. A cell that fails makes its day undefined, which makes the week undefined, so a
 * map never comes back with gaps.
 */
import {
  fieldsOf,
  isCount,
  isNotNegative,
  isRecord,
  isText,
  isTextList,
  type ReadResult,
} from '../core/parsed.ts'
import { orNull, type Read, readerOf } from '../core/shape.ts'
import { matchesRequest, type PageStatsRequest, type StatsAsk, wrongStats } from './stats-headline.ts'

export const BEST_TIMES_LAST_HOUR = 23
/** How many shades the map has. */
export const BEST_TIMES_LEVELS = 5
/** How many hours are marked as the best. */
export const BEST_TIMES_BEST = 3
const WEEKDAYS = 7

const NOT_THE_MAP = 'The answer is not the Best times of {what}.'

const readCellFields = readerOf({
  weekday: isCount,
  hour: isCount,
  posts: isCount,
  /** The Engagement rate; null without one, as are then its shade and its rank. */
  rate: orNull(isNotNegative),
  level: orNull(isCount),
  rank: orNull(isCount),
  /** The Pipelines' Slots in that hour. */
  slots: isTextList,
})
/** How the Posts of one hour of the week did. */
export type BestTimesCell = Read<typeof readCellFields>

/** A week's hours on the Page's clock, each day from the same first hour to the last of the day. */
export type BestTimesMap = Pick<StatsAsk, 'days' | 'platform' | 'pipeline'> & {
  readonly timeZone: string
  readonly firstHour: number
  readonly posts: number
  readonly rows: readonly (readonly BestTimesCell[])[]
}

export function readBestTimesView(
  body: unknown,
  asked: Omit<PageStatsRequest, 'tab'>,
): ReadResult<{ readonly pageId: string; readonly map: BestTimesMap }> {
  const { pageId, map } = fieldsOf(body)
  if (pageId !== asked.pageId || !isRecord(map)) return wrongStats(NOT_THE_MAP, 'this Page')
  if (!matchesRequest(map, asked, ['days', 'platform', 'pipeline'])) {
    return wrongStats(NOT_THE_MAP, 'the period, platform and Pipeline that were asked for')
  }
  const week = readWeek(map)
  if (!week) return wrongStats(NOT_THE_MAP, 'a week of hours')
  // The period and filters are taken from the request, which the map has just been matched with; a
  // Pipeline that was not asked for becomes null.
  const { days, platform, pipeline = null } = asked
  return { ok: true, value: { pageId: asked.pageId, map: { days, platform, pipeline, ...week } } }
}

function readWeek({
  timeZone,
  firstHour,
  posts,
  rows,
}: Readonly<Record<string, unknown>>):
  | Pick<BestTimesMap, 'timeZone' | 'firstHour' | 'posts' | 'rows'>
  | undefined {
  if (!isText(timeZone) || !isCount(firstHour) || firstHour > BEST_TIMES_LAST_HOUR || !isCount(posts)) {
    return undefined
  }
  if (!Array.isArray(rows) || rows.length !== WEEKDAYS) return undefined
  // Failed days are filtered out, so the length compared below tells whether all seven were read.
  const week = Array.from(rows, (row, weekday) => readDay(row, weekday, firstHour)).filter(
    day => day !== undefined,
  )
  return week.length === WEEKDAYS ? { timeZone, firstHour, posts, rows: week } : undefined
}

function readDay(row: unknown, weekday: number, firstHour: number): readonly BestTimesCell[] | undefined {
  // Both ends count: a first hour of 6 gives 24 - 6 = 18 cells, for the hours 6 to 23.
  const hours = BEST_TIMES_LAST_HOUR + 1 - firstHour
  if (!Array.isArray(row) || row.length !== hours) return undefined
  // A cell's hour follows from its place: with a first hour of 6, the cell at place 2 has to say
  // 8.
  const cells = Array.from(row, (cell, place) => readCell(cell, weekday, firstHour + place)).filter(
    cell => cell !== undefined,
  )
  return cells.length === hours ? cells : undefined
}

function readCell(value: unknown, weekday: number, hour: number): BestTimesCell | undefined {
  const cell = readCellFields(value)
  // Fields that could not be read give undefined here, which differs from every weekday, so they
  // are refused as well.
  if (cell?.weekday !== weekday || cell.hour !== hour) return undefined
  const { posts, rate, level, rank } = cell
  // Posts may be above zero without a rate, but a shade or a rank may not.
  if (rate === null) return level === null && rank === null ? cell : undefined
  const isRanked = rank === null || (rank >= 1 && rank <= BEST_TIMES_BEST)
  // A rate needs at least one Post and a shade from 0 to 4. A rank is optional, and runs from 1 to
  // 3.
  return posts > 0 && level !== null && level < BEST_TIMES_LEVELS && isRanked ? cell : undefined
}
