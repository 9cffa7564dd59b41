import { clockInZone, dayInZone, daysBetweenInZone, shortDayFrom } from '../core/calendar-days.ts'
import { t } from '../core/words.ts'

const NEAR_DAYS: Readonly<Record<number, string>> = { [-1]: 'Yesterday', 0: 'Today', 1: 'Tomorrow' }

/** A time's day and clock time, as people say them: "Tomorrow" and "09:30". */
export function homeSlotParts(
  at: string,
  now: number,
  timeZone: string,
): { readonly day: string; readonly time: string } {
  const { day, time } = clockInZone(at, timeZone)
  const near = NEAR_DAYS[daysBetweenInZone(now, at, timeZone)]
  return { day: near === undefined ? shortDayFrom(dayInZone(now, timeZone), day) : t(near), time }
}

/** The same inside a sentence: "today 18:00". */
export function slotInSentence(at: string, now: number, timeZone: string): string {
  const { day, time } = homeSlotParts(at, now, timeZone)
  const isNear = daysBetweenInZone(now, at, timeZone) in NEAR_DAYS
  return `${isNear ? day.toLowerCase() : day} ${time}`
}

/** For what is read on another day than it is written: "Fri 1 Jan 09:30". */
export function datedSlotLabel(at: string, now: number, timeZone: string): string {
  const { day, time } = clockInZone(at, timeZone)
  return `${shortDayFrom(dayInZone(now, timeZone), day)} ${time}`
}

export function homeSlotLabel(at: string, now: number, timeZone: string): string {
  const { day, time } = homeSlotParts(at, now, timeZone)
  return `${day} ${time}`
}
