import { type CheckResult, type FieldProblem, isText } from './parsed.ts'
import { wordsLanguage } from './words.ts'

export const MINUTE_MS = 60_000
export const HOUR_MS = 60 * MINUTE_MS
export const DAY_MS = 24 * HOUR_MS
/** The most that a time zone is ahead of UTC, and behind it. */
export const MOST_AHEAD_MS = 14 * HOUR_MS
export const MOST_BEHIND_MS = 12 * HOUR_MS
export const CALENDAR_WINDOW_MAX_DAYS = 45

const DAY_PATTERN = /^(\d{4})-(\d{2})-(\d{2})$/
const ISO_TIME = /^(\d{4}-\d{2}-\d{2})T([01]\d|2[0-3]):[0-5]\d:[0-5]\d(?:\.\d{1,3})?Z$/

export const WEEKDAYS_LONG = ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Sunday']
const HEBREW_WEEKDAYS_LONG = [
  'יום שני',
  'יום שלישי',
  'יום רביעי',
  'יום חמישי',
  'יום שישי',
  'שבת',
  'יום ראשון',
]
const HEBREW_WEEKDAYS = ['ב׳', 'ג׳', 'ד׳', 'ה׳', 'ו׳', 'ש׳', 'א׳']
const MONTHS_LONG = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
]
const HEBREW_MONTHS_LONG = [
  'ינואר',
  'פברואר',
  'מרץ',
  'אפריל',
  'מאי',
  'יוני',
  'יולי',
  'אוגוסט',
  'ספטמבר',
  'אוקטובר',
  'נובמבר',
  'דצמבר',
]
const HEBREW_MONTHS = [
  'ינו׳',
  'פבר׳',
  'מרץ',
  'אפר׳',
  'מאי',
  'יוני',
  'יולי',
  'אוג׳',
  'ספט׳',
  'אוק׳',
  'נוב׳',
  'דצמ׳',
]

export type DayWords = {
  readonly weekday: string
  readonly weekdayLong: string
  readonly month: string
  readonly monthLong: string
  readonly date: number
  readonly year: number
}

/** A moment as the clock on the wall of a time zone shows it. */
export type ZoneClock = { readonly day: string; readonly minutes: number; readonly time: string }

export type ClockParts = {
  readonly year: string
  readonly month: string
  readonly day: string
  readonly hour: string
  readonly minute: string
}

export type CalendarWindow = { readonly from: number; readonly until: number }
export type CalendarWindowProblem = FieldProblem<
  'from' | 'until',
  'required' | 'invalid' | 'backwards' | 'too_long'
>

/** Whether a text is a real date written YYYY-MM-DD. Days have no time zone; their midnights are counted in UTC. */
export function isCalendarDay(value: unknown): value is string {
  return typeof value === 'string' && utcMidnight(value) !== undefined
}

/** A calendar day's midnight in UTC. The caller must pass a valid day. */
export function midnightOf(day: string): number {
  const midnight = utcMidnight(day)
  if (midnight === undefined) throw new RangeError(`"${day}" is not a calendar day (YYYY-MM-DD).`)
  return midnight
}

export function dayAt(moment: number): string {
  const date = new Date(moment)
  return dayText(date.getUTCFullYear(), date.getUTCMonth() + 1, date.getUTCDate())
}

export function addDays(day: string, count: number): string {
  return dayAt(midnightOf(day) + count * DAY_MS)
}

/** The same date that many months later, clamped to the month's last day. */
export function addMonths(day: string, count: number): string {
  const from = new Date(midnightOf(day))
  const months = from.getUTCFullYear() * 12 + from.getUTCMonth() + count
  const year = Math.floor(months / 12)
  const month = months - year * 12 + 1
  return dayText(year, month, Math.min(from.getUTCDate(), daysInMonth(year, month)))
}

/** A day's weekday, 0 for Monday to 6 for Sunday. */
export function weekdayOf(day: string): number {
  return (new Date(midnightOf(day)).getUTCDay() + 6) % 7
}

export function weekStartsOn(): number {
  return wordsLanguage() === 'he' ? 6 : 0
}

/** The weekdays in the order in which a week is drawn. */
export function weekdaysDrawn(): readonly number[] {
  return Array.from({ length: 7 }, (_, place) => (weekStartsOn() + place) % 7)
}

export function dayWords(day: string): DayWords {
  const date = new Date(midnightOf(day))
  const weekday = weekdayOf(day)
  const month = date.getUTCMonth()
  const words = wordsLanguage() === 'he' ? hebrewWords(weekday, month) : englishWords(weekday, month)
  return { ...words, date: date.getUTCDate(), year: date.getUTCFullYear() }
}

/** The Hebrew way to name a day by its date, "יום שני ה-01.01"; `undefined` in another language. */
export function dayInNumbers(day: string): string | undefined {
  if (wordsLanguage() !== 'he') return undefined
  const { weekdayLong } = dayWords(day)
  return `${weekdayLong} ה-${day.slice(8, 10)}.${day.slice(5, 7)}`
}

/** A day as short as it can be said: "Mon 3 Mar". */
export function shortDay(day: string): string {
  const { weekday, date, month } = dayWords(day)
  return dayInNumbers(day) ?? `${weekday} ${date} ${month}`
}

/** The same, with the year when that is not today's. */
export function shortDayFrom(today: string, day: string): string {
  const { year } = dayWords(day)
  if (year === dayWords(today).year) return shortDay(day)
  return `${shortDay(day)}${wordsLanguage() === 'he' ? '.' : ' '}${year}`
}

/** The UTC range that covers these days in every time zone. */
export function daysWindow(first: string, last: string): { readonly from: string; readonly until: string } {
  return {
    from: new Date(midnightOf(first) - MOST_AHEAD_MS).toISOString(),
    until: new Date(midnightOf(last) + DAY_MS + MOST_BEHIND_MS).toISOString(),
  }
}

/** The moment that a strictly written UTC time names. */
export function readIsoTime(value: unknown): number | undefined {
  if (typeof value !== 'string') return undefined
  return isCalendarDay(ISO_TIME.exec(value)?.[1]) ? Date.parse(value) : undefined
}

/** Validates the two ends of a Calendar window: their format, their order and the longest span. */
export function checkCalendarWindow(
  typedFrom: unknown,
  typedUntil: unknown,
): CheckResult<CalendarWindow, CalendarWindowProblem> {
  const from = readIsoTime(typedFrom)
  const until = readIsoTime(typedUntil)
  const problems: CalendarWindowProblem[] = []
  if (from === undefined) problems.push({ field: 'from', rule: isGiven(typedFrom) ? 'invalid' : 'required' })
  if (until === undefined)
    problems.push({ field: 'until', rule: isGiven(typedUntil) ? 'invalid' : 'required' })
  if (from === undefined || until === undefined) return { ok: false, problems }
  if (until <= from) return { ok: false, problems: [{ field: 'until', rule: 'backwards' }] }
  if (until - from > CALENDAR_WINDOW_MAX_DAYS * DAY_MS) {
    return { ok: false, problems: [{ field: 'until', rule: 'too_long' }] }
  }
  return { ok: true, value: { from, until } }
}

const zoneClocks = new Map<string, Intl.DateTimeFormat>()

/** A moment's date and time in a time zone, as strings. The caller must pass a known zone. */
export function partsOf(moment: number, zone: string): ClockParts {
  // A full Calendar asks this hundreds of times, and `formatToParts` takes two to four times as long.
  const written = zoneClock(zone).format(moment)
  const [day = '', month = '', year = '', hour = '', minute = ''] = written.split(/\D+/)
  return { year, month, day, hour, minute }
}

export function clockInZone(at: number | string, zone: string): ZoneClock {
  const { year, month, day, hour, minute } = partsOf(momentOf(at), zone)
  return {
    day: `${year.padStart(4, '0')}-${month}-${day}`,
    minutes: Number(hour) * 60 + Number(minute),
    time: `${hour}:${minute}`,
  }
}

export function dayInZone(at: number | string, zone: string): string {
  return clockInZone(at, zone).day
}

/** The zone's calendar day of a moment, in days since 1970-01-01. */
export function dayNumber(at: number | string, zone: string): number {
  return midnightOf(dayInZone(at, zone)) / DAY_MS
}

/** How many midnights of the zone lie between two moments. */
export function daysBetweenInZone(first: number | string, second: number | string, zone: string): number {
  return dayNumber(second, zone) - dayNumber(first, zone)
}

function utcMidnight(text: string): number | undefined {
  const [, year, month, day] = DAY_PATTERN.exec(text)?.map(Number) ?? []
  if (year === undefined || month === undefined || day === undefined) return undefined
  if (month < 1 || month > 12 || day < 1 || day > daysInMonth(year, month)) return undefined
  return new Date(0).setUTCFullYear(year, month - 1, day)
}

/** Avoids `Date.UTC`, which would read years below 100 as 19xx. */
function daysInMonth(year: number, month: number): number {
  const lastDay = new Date(0)
  lastDay.setUTCFullYear(year, month, 0)
  return lastDay.getUTCDate()
}

function dayText(year: number, month: number, date: number): string {
  return `${String(year).padStart(4, '0')}-${String(month).padStart(2, '0')}-${String(date).padStart(2, '0')}`
}

function englishWords(weekday: number, month: number) {
  const weekdayLong = WEEKDAYS_LONG[weekday] ?? ''
  const monthLong = MONTHS_LONG[month] ?? ''
  return { weekday: weekdayLong.slice(0, 3), weekdayLong, month: monthLong.slice(0, 3), monthLong }
}

function hebrewWords(weekday: number, month: number) {
  return {
    weekday: HEBREW_WEEKDAYS[weekday] ?? '',
    weekdayLong: HEBREW_WEEKDAYS_LONG[weekday] ?? '',
    month: HEBREW_MONTHS[month] ?? '',
    monthLong: HEBREW_MONTHS_LONG[month] ?? '',
  }
}

function isGiven(value: unknown): boolean {
  return value !== null && (typeof value !== 'string' ? value !== undefined : isText(value))
}

function momentOf(at: number | string): number {
  return typeof at === 'number' ? at : Date.parse(at)
}

function zoneClock(zone: string): Intl.DateTimeFormat {
  const known = zoneClocks.get(zone)
  if (known) return known
  const clock = new Intl.DateTimeFormat('en-GB', {
    timeZone: zone,
    calendar: 'gregory',
    numberingSystem: 'latn',
    hourCycle: 'h23',
    year: 'numeric',
    month: '2-digit',
    day: '2-digit',
    hour: '2-digit',
    minute: '2-digit',
  })
  zoneClocks.set(zone, clock)
  return clock
}
