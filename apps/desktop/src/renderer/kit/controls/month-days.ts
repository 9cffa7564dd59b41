import {
  addDays,
  addMonths,
  type DayWords,
  dayWords,
  isCalendarDay,
  weekdayOf,
  weekdaysDrawn,
} from '@vellora/records/core/calendar-days.ts'
import { t } from '@vellora/records/core/words.ts'

const A_MONDAY = '2024-01-01'

/** The day a month picker opens on: the chosen one, else today, never one before the earliest. */
export function openingDay(chosen: string | undefined, today: string, earliest: string | undefined): string {
  return notBefore(earliest, chosen ?? today)
}

export function monthAway(day: string, months: number, earliest: string | undefined): string {
  return notBefore(earliest, addMonths(day, months))
}

/** Whether a day of the month before can be picked. */
export function hasMonthBefore(day: string, earliest: string | undefined): boolean {
  return earliest === undefined || earliest < firstOfMonth(day)
}

/** The day that a key moves to in the month's grid; `undefined` for other keys. */
export function dayAfterKey(
  key: string,
  day: string,
  earliest: string | undefined,
  rightToLeft: boolean,
): string | undefined {
  const along = rightToLeft ? -1 : 1
  const inWeek = weekdaysDrawn().indexOf(weekdayOf(day))
  const moves: Readonly<Record<string, () => string>> = {
    ArrowRight: () => addDays(day, along),
    ArrowLeft: () => addDays(day, -along),
    ArrowDown: () => addDays(day, 7),
    ArrowUp: () => addDays(day, -7),
    Home: () => addDays(day, -inWeek),
    End: () => addDays(day, 6 - inWeek),
    PageDown: () => addMonths(day, 1),
    PageUp: () => addMonths(day, -1),
  }
  return Object.hasOwn(moves, key) ? notBefore(earliest, moves[key]?.() ?? day) : undefined
}

/** The weeks of a day's month as they are drawn, nothing where a week lies outside the month. */
export function weeksOfMonth(day: string): readonly (readonly (string | undefined)[])[] {
  const first = firstOfMonth(day)
  const start = addDays(first, -weekdaysDrawn().indexOf(weekdayOf(first)))
  const weeks: (string | undefined)[][] = []
  for (let from = start; from < addMonths(first, 1); from = addDays(from, 7)) {
    const week = Array.from({ length: 7 }, (_, place) => addDays(from, place))
    weeks.push(week.map(each => (firstOfMonth(each) === first ? each : undefined)))
  }
  return weeks
}

/** The weekdays' names in the order in which a week is drawn. */
export function weekdayNames(): readonly Pick<DayWords, 'weekday' | 'weekdayLong'>[] {
  return weekdaysDrawn().map(weekday => dayWords(addDays(A_MONDAY, weekday)))
}

export function monthTitle(day: string): string {
  const { monthLong, year } = dayWords(day)
  return `${monthLong} ${year}`
}

export function shortDayText(day: string): string {
  return t('{weekday}, {date} {month} {year}', dayWords(day))
}

export function longDayText(day: string): string {
  return t('{weekdayLong}, {date} {monthLong} {year}', dayWords(day))
}

export function realDay(value: string | null | undefined): string | undefined {
  return isCalendarDay(value) ? value : undefined
}

function notBefore(earliest: string | undefined, day: string): string {
  return earliest !== undefined && day < earliest ? earliest : day
}

function firstOfMonth(day: string): string {
  return `${day.slice(0, 8)}01`
}
