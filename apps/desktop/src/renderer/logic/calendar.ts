import type { CalendarEntry } from '@vellora/records/calendar/calendar.ts'
import { PLATFORMS, type Platform } from '@vellora/records/channels/channel.ts'
import { addDays, addMonths, clockInZone, type ZoneClock } from '@vellora/records/core/calendar-days.ts'
import { weekOf } from './dates.ts'

export const NO_CHANNEL_COLUMN = 'no-channel'

export type CalendarView = 'week' | 'month' | 'day'
export type CalendarGrouping = 'page' | 'platform'

/** One showing of an entry, on the screen's clock. */
export type PlacedEntry = ZoneClock & {
  readonly entry: CalendarEntry
  readonly at: string
  /** It stands at a platform's own time. */
  readonly own: boolean
}

export type CalendarColumn = {
  readonly key: string
  readonly pageId: string | null
  readonly platform: Platform | null
  readonly noChannel: boolean
  readonly placed: readonly PlacedEntry[]
}

type ColumnsInput = {
  readonly entries: readonly CalendarEntry[]
  readonly day: string
  readonly grouping: CalendarGrouping
  readonly pages: readonly { readonly id: string }[]
  readonly platforms: readonly Platform[]
  readonly timeZone: string
}

export function placedEntry(entry: CalendarEntry, at: string, timeZone: string): PlacedEntry {
  return { entry, at, own: at !== entry.at, ...clockInZone(at, timeZone) }
}

export function inDrawnOrder(placed: readonly PlacedEntry[]): readonly PlacedEntry[] {
  return placed.toSorted(
    (one, other) => one.minutes - other.minutes || (one.entry.key < other.entry.key ? -1 : 1),
  )
}

export function calendarColumns({
  entries,
  day,
  grouping,
  pages,
  platforms,
  timeZone,
}: ColumnsInput): readonly CalendarColumn[] {
  const column = (
    key: string,
    timeIn: (entry: CalendarEntry) => string | false | undefined,
  ): CalendarColumn => {
    const placed = entries.flatMap(entry => {
      const at = timeIn(entry)
      return at ? [placedEntry(entry, at, timeZone)] : []
    })
    const ofDay = inDrawnOrder(placed.filter(each => each.day === day))
    return { key, pageId: null, platform: null, noChannel: false, placed: ofDay }
  }
  if (grouping === 'page') {
    return pages.map(({ id }) => ({ ...column(id, entry => entry.pageId === id && entry.at), pageId: id }))
  }
  const byPlatform = PLATFORMS.map(platform => ({
    ...column(platform, entry => entry.platforms.find(own => own.platform === platform)?.at),
    platform,
  })).filter(({ platform, placed }) => platforms.includes(platform) || placed.length > 0)
  const rest = {
    ...column(NO_CHANNEL_COLUMN, entry => entry.platforms.length === 0 && entry.at),
    noChannel: true,
  }
  return rest.placed.length > 0 || byPlatform.length === 0 ? [...byPlatform, rest] : byPlatform
}

/** A month is drawn in whole weeks. */
export function viewDays(view: CalendarView, anchor: string): readonly string[] {
  if (view === 'day') return [anchor]
  if (view === 'week') return weekOf(anchor)
  const first = `${monthOf(anchor)}-01`
  const next = addMonths(first, 1)
  const days: string[] = []
  for (let day = weekOf(first)[0] ?? first; day < next; day = addDays(day, 7)) days.push(...weekOf(day))
  return days
}

export function steppedAnchor(view: CalendarView, anchor: string, step: number): string {
  return view === 'month' ? addMonths(anchor, step) : addDays(anchor, view === 'week' ? 7 * step : step)
}

export function inSameRange(view: CalendarView, one: string, other: string): boolean {
  return view === 'month' ? monthOf(one) === monthOf(other) : viewDays(view, one).includes(other)
}

function monthOf(day: string): string {
  return day.slice(0, 7)
}
