import { BEING_MADE_STATES } from '../../posts/post-states.ts'
import type { Cadence } from './cadence.ts'
import { slotsNoLongerMade } from './slot-fill.ts'
import { nextChannelSlots, type SlotPlan } from './slots.ts'

type CadencePost = {
  readonly state: string
  readonly madeWork?: boolean
  readonly deleted?: boolean
  readonly slotAt: string
  readonly publishAt?: string | undefined
  readonly channelIds?: readonly string[] | undefined
  readonly channelTimes?: readonly { readonly channelId: string; readonly at: string }[] | undefined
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

/** Of the Posts that somebody has and that still come at times which only the saved Cadence made. */
export type KeptTimes = {
  /** How many stand beside the new Slots, and how many of those are Scheduled. */
  readonly keeps: number
  readonly keepsScheduled: number
  /** How many others go out on a Channel at another time than their Slot has for it now. */
  readonly keepsOnChannels: number
}

export function postsKeepingOldTimes(
  plan: SlotPlan,
  saved: Cadence,
  posts: readonly CadencePost[],
  now: number,
  isAutopilot: boolean,
): KeptTimes {
  const theirs = posts.filter(post => !post.deleted && stillComes(post, isAutopilot))
  const postSlots = theirs.map(({ slotAt }) => slotAt)
  const savedPlan = { ...plan, cadence: saved }
  const ownTimes = new Set(slotsNoLongerMade({ plan: savedPlan, now, postSlots }))
  const gone = new Set(slotsNoLongerMade({ plan, now, postSlots }))
  const kept = theirs.filter(({ slotAt }) => gone.has(slotAt) && !ownTimes.has(slotAt))
  return {
    keeps: kept.length,
    keepsScheduled: kept.filter(({ state }) => state === 'scheduled').length,
    keepsOnChannels: theirs.filter(post => !gone.has(post.slotAt) && keepsOnChannel(post, savedPlan, plan))
      .length,
  }
}

function keepsOnChannel(post: CadencePost, saved: SlotPlan, plan: SlotPlan): boolean {
  const { slotAt, publishAt, channelIds = plan.channelIds, channelTimes = [] } = post
  // One that was moved follows no Slot.
  if (publishAt !== undefined) return false
  const [before, after] = [channelTimesIn(saved, slotAt), channelTimesIn(plan, slotAt)]
  const own = new Map(channelTimes.map(({ channelId, at }) => [channelId, at]))
  return channelIds.some(id => after.get(id) !== before.get(id) && after.get(id) !== (own.get(id) ?? slotAt))
}

function channelTimesIn(plan: SlotPlan, slotAt: string): ReadonlyMap<string, string> {
  const [slot] = nextChannelSlots(plan, Date.parse(slotAt), 1)
  return new Map(slot?.channels.map(({ channelId, at }) => [channelId, at]))
}

/** One that Autopilot has finished and not scheduled was held back. */
function stillComes({ state }: CadencePost, isAutopilot: boolean): boolean {
  return (
    state === 'scheduled' ||
    BEING_MADE_STATES.some(each => each === state) ||
    (state === 'needs_approval' && !isAutopilot)
  )
}
