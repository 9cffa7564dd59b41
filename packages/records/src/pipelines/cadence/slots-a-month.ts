import { DAY_MS, midnightOf } from '../../core/calendar-days.ts'
import { type Cadence, WEEKDAYS } from './cadence.ts'
import { momentsBetween, type SlotPlan } from './slots.ts'

const MONTH_DAYS = 30
/** Of a month with 31 days: no day of the month comes twice within `MONTH_DAYS`. */
const FIRST = midnightOf('2024-07-01')

/** The most Slots that a Cadence makes in a month, which depends on the weekday that the month begins with. */
export function slotsAMonth(cadence: Cadence): number {
  const plan = { pageTimeZone: 'UTC', cadence, channelIds: [] }
  const slots = slotTimes(plan, FIRST, FIRST + (WEEKDAYS.length + MONTH_DAYS) * DAY_MS)
  const fromEach = WEEKDAYS.map((_, day) => {
    const first = FIRST + day * DAY_MS
    return slots.filter(at => at >= first && at < first + MONTH_DAYS * DAY_MS).length
  })
  return Math.max(...fromEach)
}

/** How many Slots a Pipeline still has, where it ends within a month. */
export function slotsUntilEnd(plan: SlotPlan, now: number): number {
  const until = now + MONTH_DAYS * DAY_MS
  return plan.endsOn && midnightOf(plan.endsOn) < until ? slotTimes(plan, now, until).length : Infinity
}

/** Rows that meet at a minute make one Slot. */
function slotTimes(plan: SlotPlan, from: number, until: number): readonly number[] {
  return [...new Set(momentsBetween(plan, from, until).map(({ at }) => Date.parse(at)))]
}
