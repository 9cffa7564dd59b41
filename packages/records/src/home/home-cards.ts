import { clockInZone, daysBetweenInZone, HOUR_MS, shortDay } from '../core/calendar-days.ts'
import { t } from '../core/words.ts'
import { canTakeOver, type TakeOverPost } from '../making/take-over.ts'
import { accessAtLeast, type MemberAccess } from '../people/page.ts'
import { approvalEndsAt, isExpiringPostState } from '../posts/post-slot.ts'
import { isMadeByHand, type PostState } from '../posts/post-states.ts'

/** What a card on Home asks of the person; the last two only tell. */
export const HOME_JOBS = ['approve', 'needs_fix', 'pick_up', 'fix', 'continue', 'making', 'on_hold'] as const
export type HomeJob = (typeof HOME_JOBS)[number]

export const HOME_ASKING_JOBS = [
  'approve',
  'needs_fix',
  'pick_up',
  'fix',
  'continue',
] as const satisfies readonly HomeJob[]

/** The jobs that count as needing the person. */
export const HOME_COUNTED_JOBS = [
  'approve',
  'pick_up',
  'fix',
  'continue',
] as const satisfies readonly HomeJob[]

export const JOB_OF_STATE: Readonly<Partial<Record<PostState, HomeJob>>> = {
  needs_approval: 'approve',
  unclaimed: 'pick_up',
  failed: 'fix',
  creating: 'making',
  changes_requested: 'making',
  waiting_for_ai_usage: 'on_hold',
  waiting_for_tool_credits: 'on_hold',
  waiting_for_tool_sign_in: 'on_hold',
  waiting_for_cost_approval: 'on_hold',
  waiting_for_grok_plates: 'on_hold',
}

export const HOME_CARDS_ACCESS = 'editor' satisfies MemberAccess

/** How near its time a card is hot. */
export const HOT_BEFORE_MS = 3 * HOUR_MS

/** What decides a Post's card. */
export type HomeJobPost = TakeOverPost & {
  readonly manual?: boolean
  readonly needsFix?: boolean
}

/** What a Post asks of a person on Home; null for no card. */
export function homeJob(post: HomeJobPost, access: MemberAccess, now: number): HomeJob | null {
  const { state, maker } = post
  if (!accessAtLeast(access, HOME_CARDS_ACCESS)) return null
  if (post.autopilot && state === 'unclaimed') return null
  if (canTakeOver(post, access, now)) return 'pick_up'
  const isAhead = Date.parse(homeGoesOutAt(post)) > now
  if (isMadeByHand(post) && maker?.you) return isAhead ? 'continue' : null
  if (isExpiringPostState(state) && !isAhead) return null
  return state === 'needs_approval' && post.needsFix ? 'needs_fix' : (JOB_OF_STATE[state] ?? null)
}

/** The time that a Post's card stands for. */
export function homeGoesOutAt({ slotAt, publishAt }: Pick<HomeJobPost, 'slotAt' | 'publishAt'>): string {
  return approvalEndsAt({ slotAt, publishAt })
}

/** A Slot's day and clock time, as people say them: "Tomorrow" and "09:30". */
export function homeSlotParts(
  slotAt: string,
  now: number,
  timeZone: string,
): { readonly day: string; readonly time: string } {
  const { day, time } = clockInZone(slotAt, timeZone)
  const near = NEAR_DAYS[daysBetweenInZone(now, slotAt, timeZone)]
  return { day: near === undefined ? shortDay(day) : t(near), time }
}

export function homeSlotLabel(slotAt: string, now: number, timeZone: string): string {
  const { day, time } = homeSlotParts(slotAt, now, timeZone)
  return `${day} ${time}`
}

/** When a Clip that waits for approval would go out: approving it gives it the next free Slot. */
export function clipSlotLabel(freeSlotAt: string | undefined, now: number, timeZone: string): string {
  return freeSlotAt
    ? t('Next free Slot: {slot}', { slot: homeSlotLabel(freeSlotAt, now, timeZone) })
    : t('No free Slot')
}

const NEAR_DAYS: Readonly<Record<number, string>> = { [-1]: 'Yesterday', 0: 'Today', 1: 'Tomorrow' }
