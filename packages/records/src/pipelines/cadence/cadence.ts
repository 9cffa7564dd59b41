/*
 * Turns input of unknown type into a checked Cadence, or into a list of problems that each name
 * the path of the field at fault. The list as a whole is checked first, then each row with its
 * time, its Channel times and its days. All these checks push to one shared `problems` array, so
 * one pass gathers the faults of many rows. A row or a Channel entry is given back only if its own
 * checks added nothing to that array.
 */
import { weekdaysDrawn } from '../../core/calendar-days.ts'
import { type CheckResult, type FieldProblem, isAbsent, isRecord } from '../../core/parsed.ts'
import { oneOf, wholeBetween } from '../../core/shape.ts'
import { normalizeTimeZone } from '../../people/page.ts'

/**
 * A day that a shorter month lacks is still allowed: the Slots put it on that month's last day.
 */
const isMonthDay = wholeBetween(1, 31)

export const CADENCE_ROWS_MAX = 20
export const CADENCE_PERIODS = ['day', 'week', 'month'] as const
export const isPeriod = oneOf(CADENCE_PERIODS)
/**
 * Slots look a weekday up here by its number, with Monday at 0, so another order would move every
 * weekly row to other days.
 */
export const WEEKDAYS = ['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun'] as const
const isWeekday = oneOf(WEEKDAYS)

export type CadencePeriod = (typeof CADENCE_PERIODS)[number]
export type Weekday = (typeof WEEKDAYS)[number]

/** A Channel that posts at a time, or by the clock of a zone, of its own. */
export type ChannelTime = {
  readonly channelId: string
  /**
   * `null` falls back to the row's time, and a `null` zone to the Page's.
   */
  readonly time: string | null
  readonly timeZone: string | null
}

type RowTimes = { readonly time: string; readonly channelTimes: readonly ChannelTime[] }

/** Some days and the time on the Page's clock at which Posts go out on them. */
export type CadenceRow =
  | ({ readonly period: 'day' } & RowTimes)
  | ({ readonly period: 'week'; readonly days: readonly Weekday[] } & RowTimes)
  | ({ readonly period: 'month'; readonly days: readonly number[] } & RowTimes)

/** When a Pipeline's Posts go out. The order of its rows counts: Slots name their row by its place. */
export type Cadence = readonly CadenceRow[]

export type CadenceProblem = FieldProblem<
  string,
  'required' | 'invalid' | 'too_many' | 'unknown_channel' | 'duplicate'
>

/**
 * Hours and minutes have two digits each, as the Slots cut the text at fixed places: '09:30'
 * passes, '9:30' and '24:00' do not.
 */
const TIME = /^([01]\d|2[0-3]):[0-5]\d$/

/** Holds a typed Cadence to its form, against the Pipeline's Channels. */
export function checkCadence(
  typed: unknown,
  channelIds: readonly string[],
): CheckResult<Cadence, CadenceProblem> {
  if (typed === undefined) return refused('required')
  if (!Array.isArray(typed)) return refused('invalid')
  // Refused before any row is looked at, so an overlong list gives one problem and not one for
  // each row.
  if (typed.length > CADENCE_ROWS_MAX) return refused('too_many')
  const problems: CadenceProblem[] = []
  // `Array.from` also visits the holes of a sparse array, which `map` would skip, so a hole is
  // refused as a wrong row.
  const rows = Array.from(typed, (row: unknown, place) =>
    checkRow(row, `cadence.${place}`, channelIds, problems),
  )
  return problems.length > 0
    ? { ok: false, problems }
    : { ok: true, value: rows.filter(row => row !== undefined) }
}

/** One row at its path; problems are added to the list, and a wrong row is `undefined`. */
export function checkRow(
  typed: unknown,
  path: string,
  channelIds: readonly string[],
  problems: CadenceProblem[],
): CadenceRow | undefined {
  if (!isRecord(typed)) {
    problems.push({ field: path, rule: 'invalid' })
    return undefined
  }
  // The array may already hold problems of earlier rows, so only its growth from here on counts
  // against this row.
  const before = problems.length
  const { period } = typed
  if (!isPeriod(period)) {
    // Checking goes on after a wrong period, so that a wrong time in the same row is reported too.
    problems.push({ field: `${path}.period`, rule: period === undefined ? 'required' : 'invalid' })
  }
  const time = readTime(typed.time, `${path}.time`, problems)
  const channelTimes = checkChannelTimes(typed.channelTimes, `${path}.channelTimes`, channelIds, problems)
  const daysPath = `${path}.days`
  // Days are read only for the periods that use them; on a daily row they are ignored, not
  // refused.
  const weekdays = period === 'week' ? readDays(typed.days, daysPath, isWeekday, problems) : []
  const monthDays = period === 'month' ? readDays(typed.days, daysPath, isMonthDay, problems) : []
  if (problems.length > before || time === undefined || !isPeriod(period)) return undefined
  if (period === 'day') return { period, time, channelTimes }
  if (period === 'week') {
    // Filtering the full week both sorts and drops repeats: 'fri', 'mon', 'fri' becomes 'mon',
    // 'fri'.
    return { period, days: WEEKDAYS.filter(day => weekdays.includes(day)), time, channelTimes }
  }
  // The number comparison is needed because a plain `sort` compares as text and would put 10
  // before 9.
  return { period, days: [...new Set(monthDays)].sort((first, second) => first - second), time, channelTimes }
}

export function checkChannelTimes(
  typed: unknown,
  path: string,
  channelIds: readonly string[],
  problems: CadenceProblem[],
): readonly ChannelTime[] {
  if (typed === undefined) return []
  if (!Array.isArray(typed)) {
    problems.push({ field: path, rule: 'invalid' })
    return []
  }
  // Made anew for each row: a Channel may have one entry in a row, and another in the next row.
  const named = new Set<string>()
  return Array.from(typed, (entry: unknown, place) =>
    checkChannelTime(entry, `${path}.${place}`, channelIds, named, problems),
  ).filter(entry => entry !== undefined)
}

/** The weekdays in the order in which a week is drawn. */
export function weekdaysListed(): readonly Weekday[] {
  return weekdaysDrawn().flatMap(day => WEEKDAYS[day] ?? [])
}

function checkChannelTime(
  typed: unknown,
  path: string,
  channelIds: readonly string[],
  named: Set<string>,
  problems: CadenceProblem[],
): ChannelTime | undefined {
  if (!isRecord(typed)) {
    problems.push({ field: path, rule: 'invalid' })
    return undefined
  }
  const before = problems.length
  const { channelId } = typed
  const wrongChannel = channelProblem(channelId, channelIds, named)
  // The id is noted even if the entry's time or zone then fails, so a second entry for that
  // Channel still counts as a duplicate.
  if (wrongChannel) problems.push({ field: `${path}.channelId`, rule: wrongChannel })
  else named.add(String(channelId))
  const time = isAbsent(typed.time) ? null : readTime(typed.time, `${path}.time`, problems)
  const timeZone = isAbsent(typed.timeZone) ? null : normalizeTimeZone(typed.timeZone)
  if (timeZone === undefined) problems.push({ field: `${path}.timeZone`, rule: 'invalid' })
  if (problems.length > before || time === undefined || timeZone === undefined) return undefined
  // An entry with neither a time nor a zone would change nothing, so it is refused as a whole.
  if (time === null && timeZone === null) {
    problems.push({ field: path, rule: 'required' })
    return undefined
  }
  return { channelId: String(channelId), time, timeZone }
}

function channelProblem(channelId: unknown, known: readonly string[], named: ReadonlySet<string>) {
  if (channelId === undefined) return 'required'
  if (typeof channelId !== 'string') return 'invalid'
  if (!known.includes(channelId)) return 'unknown_channel'
  return named.has(channelId) ? 'duplicate' : undefined
}

function readTime(typed: unknown, field: string, problems: CadenceProblem[]): string | undefined {
  if (typeof typed === 'string' && TIME.test(typed)) return typed
  problems.push({ field, rule: isAbsent(typed) ? 'required' : 'invalid' })
  return undefined
}

function readDays<Day>(
  typed: unknown,
  field: string,
  isDay: (value: unknown) => value is Day,
  problems: CadenceProblem[],
): readonly Day[] {
  // An empty list counts as missing. It must be ruled out below as well, since `every` is true of
  // an empty array.
  const isMissing = typed === undefined || (Array.isArray(typed) && typed.length === 0)
  if (Array.isArray(typed) && !isMissing && typed.every(isDay)) return typed
  problems.push({ field, rule: isMissing ? 'required' : 'invalid' })
  return []
}

function refused(rule: CadenceProblem['rule']): CheckResult<Cadence, CadenceProblem> {
  return { ok: false, problems: [{ field: 'cadence', rule }] }
}
