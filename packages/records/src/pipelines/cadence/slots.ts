import {
  addDays,
  DAY_MS,
  dayAt,
  MINUTE_MS,
  MOST_AHEAD_MS,
  midnightOf,
  weekdayOf,
} from '../../core/calendar-days.ts'
import { type Cadence, type CadenceRow, WEEKDAYS } from './cadence.ts'

/** What the Slots of a Pipeline come from. */
export type SlotPlan = {
  readonly pageTimeZone: string
  readonly cadence: Cadence
  /** The last day on which Posts go out. */
  readonly endsOn?: string | null
  readonly channelIds: readonly string[]
}

/** A Slot: its row's place in the Cadence, its date on the Page's clock and its moment in UTC. */
export type SlotMoment = { readonly row: number; readonly date: string; readonly at: string }

/** A Slot with the moment at which each Channel posts, and the zone of that Channel's clock. */
export type ChannelSlot = SlotMoment & {
  readonly channels: readonly { readonly channelId: string; readonly at: string; readonly timeZone: string }[]
}

type FoundSlot = {
  readonly place: number
  readonly row: CadenceRow
  readonly date: string
  readonly instant: number
}

/** Dates looked at before and after a window, since a Page's date is not UTC's. */
const SPARE_DAYS = 2
/** A row comes again within this many days. */
const LOOK_AHEAD_DAYS = 32
const MOST_OFFSETS_KEPT = 5000

/** The moment at which a zone's clock shows a time on a day; a time that the clock skips comes as much later. */
export function instantOnClock(timeZone: string, day: string, time: string): string {
  return new Date(instantOf(timeZone, day, time)).toISOString()
}

/** The Slots from one instant up to, and without, another. */
export function momentsBetween(plan: SlotPlan, from: number, until: number): readonly SlotMoment[] {
  if (from >= until || plan.cadence.length === 0) return []
  const found: FoundSlot[] = []
  const last = addDays(dayAt(until), SPARE_DAYS)
  for (let date = addDays(dayAt(from), -SPARE_DAYS); date <= last; date = addDays(date, 1)) {
    found.push(...foundOn(plan, date).filter(({ instant }) => instant >= from && instant < until))
  }
  return found.sort(inTimeOrder).map(momentOf)
}

/** The first Slots at or after an instant, each instant once. */
export function nextMoments(plan: SlotPlan, from: number, count: number): readonly SlotMoment[] {
  return firstFrom(plan, from, count).map(momentOf)
}

/** The first Slots at or after an instant, with each Channel's own moment. */
export function nextChannelSlots(plan: SlotPlan, from: number, count: number): readonly ChannelSlot[] {
  return firstFrom(plan, from, count).map(slot => ({
    ...momentOf(slot),
    channels: plan.channelIds.map(channelId => {
      const own = slot.row.channelTimes.find(entry => entry.channelId === channelId)
      const timeZone = own?.timeZone ?? plan.pageTimeZone
      return { channelId, at: instantOnClock(timeZone, slot.date, own?.time ?? slot.row.time), timeZone }
    }),
  }))
}

function firstFrom(plan: SlotPlan, from: number, count: number): readonly FoundSlot[] {
  if (!Number.isInteger(count) || count <= 0 || plan.cadence.length === 0) return []
  const found: FoundSlot[] = []
  const first = addDays(dayAt(from), -SPARE_DAYS)
  for (let days = 0; days < count * LOOK_AHEAD_DAYS + SPARE_DAYS; days += 1) {
    const date = addDays(first, days)
    found.push(...foundOn(plan, date).filter(({ instant }) => instant >= from))
    const chosen = earliest(found, count)
    const earliestToCome = midnightOf(date) + DAY_MS - MOST_AHEAD_MS
    const lastChosen = chosen[count - 1]
    if (lastChosen && lastChosen.instant < earliestToCome) return chosen
    if (plan.endsOn && date >= plan.endsOn) return chosen
  }
  return earliest(found, count)
}

function earliest(found: readonly FoundSlot[], count: number): readonly FoundSlot[] {
  return found
    .toSorted(inTimeOrder)
    .filter((slot, place, slots) => slot.instant !== slots[place - 1]?.instant)
    .slice(0, count)
}

function foundOn(plan: SlotPlan, date: string): readonly FoundSlot[] {
  if (plan.endsOn && date > plan.endsOn) return []
  return plan.cadence.flatMap((row, place) =>
    coversDay(row, date) ? [{ place, row, date, instant: instantOf(plan.pageTimeZone, date, row.time) }] : [],
  )
}

function coversDay(row: CadenceRow, date: string): boolean {
  if (row.period === 'day') return true
  if (row.period === 'week') return row.days.some(day => day === WEEKDAYS[weekdayOf(date)])
  const isLastOfMonth = addDays(date, 1).endsWith('-01')
  const dayOfMonth = Number(date.slice(8))
  return row.days.some(day => day === dayOfMonth || (isLastOfMonth && day > dayOfMonth))
}

function inTimeOrder(first: FoundSlot, second: FoundSlot): number {
  return first.instant - second.instant || first.place - second.place
}

function momentOf({ place, date, instant }: FoundSlot): SlotMoment {
  return { row: place, date, at: new Date(instant).toISOString() }
}

function instantOf(timeZone: string, date: string, time: string): number {
  const midnight = midnightOf(date)
  const wallTime = midnight + (Number(time.slice(0, 2)) * 60 + Number(time.slice(3))) * MINUTE_MS
  const offset = cachedOffset(timeZone, midnight - DAY_MS)
  if (offset === cachedOffset(timeZone, midnight + 2 * DAY_MS)) return wallTime - offset
  return instantNearChange(timeZone, wallTime)
}

/** Around a clock change: of a time that comes twice, the first; a skipped time is moved on by the change. */
function instantNearChange(timeZone: string, wallTime: number): number {
  const before = offsetAt(timeZone, wallTime - DAY_MS)
  const after = offsetAt(timeZone, wallTime + DAY_MS)
  const shown = [wallTime - before, wallTime - after].filter(
    instant => offsetAt(timeZone, instant) === wallTime - instant,
  )
  return shown.length > 0 ? Math.min(...shown) : wallTime - before
}

const formatters = new Map<string, Intl.DateTimeFormat>()
const offsets = new Map<string, number>()

function cachedOffset(timeZone: string, instant: number): number {
  const key = `${timeZone}|${instant}`
  const cached = offsets.get(key)
  if (cached !== undefined) return cached
  if (offsets.size >= MOST_OFFSETS_KEPT) offsets.clear()
  const offset = offsetAt(timeZone, instant)
  offsets.set(key, offset)
  return offset
}

/** How far a zone's clock is ahead of UTC at an instant, in milliseconds. */
function offsetAt(timeZone: string, instant: number): number {
  const second = Math.floor(instant / 1000) * 1000
  const shown = { year: 0, month: 0, day: 0, hour: 0, minute: 0, second: 0 }
  for (const { type, value } of formatterOf(timeZone).formatToParts(second)) {
    if (Object.hasOwn(shown, type)) shown[type as keyof typeof shown] = Number(value)
  }
  return Date.UTC(shown.year, shown.month - 1, shown.day, shown.hour, shown.minute, shown.second) - second
}

function formatterOf(timeZone: string): Intl.DateTimeFormat {
  const known = formatters.get(timeZone)
  if (known) return known
  const formatter = new Intl.DateTimeFormat('en-US', {
    timeZone,
    hourCycle: 'h23',
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
    hour: 'numeric',
    minute: 'numeric',
    second: 'numeric',
  })
  formatters.set(timeZone, formatter)
  return formatter
}
