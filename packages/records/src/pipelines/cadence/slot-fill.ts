import { momentsBetween, type SlotPlan } from './slots.ts'

/** How many of a live Pipeline's next Slots have a Post made or being made. */
export const SLOTS_KEPT_FILLED = 3

/** Of the given Slot times, those ahead of now that the plan's Cadence no longer makes. */
export function slotsNoLongerMade({
  plan,
  now,
  postSlots,
}: {
  readonly plan: SlotPlan
  readonly now: number
  readonly postSlots: readonly string[]
}): readonly string[] {
  const ahead = postSlots.filter(slot => Date.parse(slot) > now)
  if (ahead.length === 0) return []
  const furthest = Math.max(...ahead.map(slot => Date.parse(slot)))
  const made = new Set(momentsBetween(plan, now + 1, furthest + 1).map(({ at }) => Date.parse(at)))
  return ahead.filter(slot => !made.has(Date.parse(slot)))
}
