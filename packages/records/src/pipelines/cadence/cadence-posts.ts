import { BEING_MADE_STATES } from '../../posts/post-states.ts'
import type { Cadence } from './cadence.ts'
import { slotsNoLongerMade } from './slot-fill.ts'
import type { SlotPlan } from './slots.ts'

type CadencePost = {
  readonly state: string
  readonly madeWork?: boolean
  readonly deleted?: boolean
  readonly slotAt: string
}

export function postsNobodyPickedUp<Post extends CadencePost>(posts: readonly Post[]): readonly Post[] {
  return posts.filter(post => post.state === 'unclaimed' && post.madeWork !== true)
}

/** The Posts that a plan with the new Cadence takes away: none that somebody picked up or that has work in it. */
export function postsTheCadenceRemoves<Post extends CadencePost>(
  plan: SlotPlan,
  posts: readonly Post[],
  now: number,
): readonly Post[] {
  const waiting = postsNobodyPickedUp(posts)
  const gone = new Set(slotsNoLongerMade({ plan, now, postSlots: waiting.map(({ slotAt }) => slotAt) }))
  return waiting.filter(({ slotAt }) => gone.has(slotAt))
}

/** How many Posts that somebody has keep their times, and how many of those are Scheduled. */
export type KeptTimes = { readonly keeps: number; readonly keepsScheduled: number }

/** Counts the Posts that still come at times that the saved Cadence made and a plan with the new one doesn't. */
export function postsKeepingOldTimes(
  plan: SlotPlan,
  saved: Cadence,
  posts: readonly CadencePost[],
  now: number,
  isAutopilot: boolean,
): KeptTimes {
  const theirs = posts.filter(post => !post.deleted && stillComes(post, isAutopilot))
  const postSlots = theirs.map(({ slotAt }) => slotAt)
  const ownTimes = new Set(slotsNoLongerMade({ plan: { ...plan, cadence: saved }, now, postSlots }))
  const gone = new Set(slotsNoLongerMade({ plan, now, postSlots }))
  const kept = theirs.filter(({ slotAt }) => gone.has(slotAt) && !ownTimes.has(slotAt))
  return {
    keeps: kept.length,
    keepsScheduled: kept.filter(({ state }) => state === 'scheduled').length,
  }
}

/** One that Autopilot has finished and not scheduled was held back. */
function stillComes({ state }: CadencePost, isAutopilot: boolean): boolean {
  return (
    state === 'scheduled' ||
    BEING_MADE_STATES.some(each => each === state) ||
    (state === 'needs_approval' && !isAutopilot)
  )
}
