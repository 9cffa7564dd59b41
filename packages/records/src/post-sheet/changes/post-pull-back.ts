/*
 * Decides whether a Post can still be taken back to approval or deleted, and reads and words the
 * online service's answers to both. `checkPullBack` applies the rule to a Post at hand, while
 * `readPullBackRefused` takes the same refusal codes from an answer, so `pullBackRefusalText` can
 * word either. `readPulledBack` confirms a success by the state that belongs to the way asked for.
 * The rest words and reads the refusals of making a new Post for a deleted one's Slot.
 */
import { entryAccess } from '../../actions/action-list.ts'
import { HOUR_MS } from '../../core/calendar-days.ts'
import { fieldsOf, isOneOf, type ReadResult, type RuleResult, unreadable } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import { isPostState, type PostState } from '../../posts/post-states.ts'

/** Taking a scheduled Post back to approval, or keeping a Post from ever going out. */
export type PullBackWay = 'pull_back' | 'delete'

const PULL_BACK_REFUSALS = ['manual', 'going_out', 'wrong_state'] as const
export type PullBackRefusal = (typeof PULL_BACK_REFUSALS)[number]

export const PULL_BACK_ACCESS = entryAccess('pull_back_post')

/** How long before its time a new Post for a deleted one's Slot starts. */
export const MAKE_NEW_POST_LEAD_MS = 3 * HOUR_MS

/**
 * The state that proves each way worked. A deleted Post ends as 'expired', so that state alone
 * does not tell a deletion from a Post that ran out of time.
 */
const PULLED_BACK_STATES = {
  pull_back: 'needs_approval',
  delete: 'expired',
} as const satisfies Readonly<Record<PullBackWay, PostState>>

/**
 * The Channel states that let a scheduled Post be stopped.
 */
const UNTOUCHED = ['waiting', 'scheduled']
/**
 * Wider than `UNTOUCHED`, because on a failed Post a Channel may have ended without sending
 * anything.
 */
const NEVER_SENT = ['waiting', 'scheduled', 'failed', 'skipped', 'expired']

const STARTED_GOING_OUT =
  "This Post has started going out, so it can't be stopped any more. Look at it again."
const GONE_OUT = "This Post has gone out already, so it can't be stopped any more. Look at it again."

export const MAKE_NEW_POST_REFUSALS = [
  'not_deleted',
  'slot_passed',
  'time_passed',
  'pipeline_not_making',
  'slot_gone',
] as const
export type MakeNewPostRefusal = (typeof MAKE_NEW_POST_REFUSALS)[number]

const MAKE_NEW_POST_TEXTS: Readonly<Record<MakeNewPostRefusal, string>> = {
  not_deleted: 'This Slot has a Post already. Look at it again.',
  slot_passed: "This Slot's time has passed, so a new Post can't go out in it.",
  time_passed: 'The time you picked has passed. Pick a later one.',
  pipeline_not_making: "This Pipeline isn't making Posts now, so it can't make a new one for this Slot.",
  slot_gone: 'The Pipeline has no Slot at that time any more.',
}

/** A Post on one Channel, as far as it decides whether something went out. */
export type SentChannel = {
  /**
   * A plain string, so a state that neither list knows counts as possibly sent and blocks the
   * action.
   */
  readonly state: string
  /** The platform's id of the published post. */
  readonly platformPostId?: string | null
  /** Whether nobody knows yet if it went out. */
  readonly needsCheck?: boolean
}

export type PostToPullBack = {
  readonly state: PostState
  readonly trial?: boolean
  readonly manual?: boolean
  readonly channels: readonly SentChannel[]
}

/**
 * Wraps the rule as a result: no refusal means ok, otherwise `rule` holds the refusal code.
 */
export function checkPullBack(
  way: PullBackWay,
  post: PostToPullBack,
): RuleResult<undefined, PullBackRefusal> {
  const rule = pullBackRefusal(way, post)
  return rule === undefined ? { ok: true, value: undefined } : { ok: false, rule }
}

export function readPullBackRefused(
  body: unknown,
): { readonly refusal: PullBackRefusal; readonly state: PostState | null } | undefined {
  const { error, state } = fieldsOf(body)
  // An error outside the list gives undefined, so the caller can tell it from a refusal known
  // here.
  if (!isOneOf(PULL_BACK_REFUSALS, error)) return undefined
  // An unknown state becomes null and does not spoil the refusal, as the texts can do without it.
  return { refusal: error, state: isPostState(state) ? state : null }
}

/** Why a Post is not taken back; `state` is where it stands now. */
export function pullBackRefusalText(
  way: PullBackWay,
  refusal: PullBackRefusal,
  state: PostState | null,
): string {
  // Has to come before the checks on the state, because this reason holds for a Manual Post
  // wherever it stands.
  if (refusal === 'manual') {
    return t(
      'A Manual Post is never approved, so it has no approval to take back. Delete it instead if it should not go out.',
    )
  }
  // A published Post gets this text whatever the remaining code is, so 'going_out' does not claim
  // that it has only started.
  if (state === 'published') return t(GONE_OUT)
  if (refusal === 'going_out') {
    // A failed Post is refused deletion as 'going_out' when a Channel was sent or may have been,
    // hence a text of its own.
    return way === 'delete' && state === 'failed'
      ? t("Part of this Post went out already, so it can't be deleted. Look at it again.")
      : t(STARTED_GOING_OUT)
  }
  // One that Failed may have been approved, and be public on some of its Channels.
  if (way === 'pull_back' && state !== 'failed') {
    return t("This Post isn't approved any more, so there is nothing to pull back. Look at it again.")
  }
  // Reached by a refused deletion, or by a pull-back of a Post that Failed.
  return state === 'expired'
    ? t("This Post won't go out already. Look at it again.")
    : t("This Post isn't waiting to go out any more. Look at it again.")
}

export function readPulledBack(
  way: PullBackWay,
  body: unknown,
  postId: string,
): ReadResult<{ readonly id: string; readonly state: PostState }> {
  const { id, state } = fieldsOf(body)
  const expected = PULLED_BACK_STATES[way]
  // Both the id and the state must fit: 'needs_approval' confirms a pull-back of this Post but not
  // its deletion.
  if (id === postId && state === expected) return { ok: true, value: { id: postId, state: expected } }
  return unreadable(
    way === 'delete'
      ? t('The online service did not say the Post was deleted.')
      : t('The online service did not say the Post was pulled from the schedule.'),
  )
}

export function makeNewPostRefusalText(refusal: MakeNewPostRefusal): string {
  return t(MAKE_NEW_POST_TEXTS[refusal])
}

/** Why the online service makes no new Post for a deleted one's Slot. */
export function readMakeNewPostRefused(body: unknown): MakeNewPostRefusal | undefined {
  const { error } = fieldsOf(body)
  return isOneOf(MAKE_NEW_POST_REFUSALS, error) ? error : undefined
}

/**
 * The first check that matches decides, so their order is part of the rule. Undefined means that
 * the Post may be taken back.
 */
function pullBackRefusal(way: PullBackWay, post: PostToPullBack): PullBackRefusal | undefined {
  const { state, channels } = post
  // Goes before all else: a test Post is refused as 'wrong_state' in any state, even 'publishing'.
  if (post.trial) return 'wrong_state'
  if (state === 'publishing') return 'going_out'
  // Deleting is allowed here without a look at the Channels. Pulling back falls through to
  // 'wrong_state', as there is no approval to take back.
  if (way === 'delete' && state === 'needs_approval') return undefined
  // One Channel that went out, or that still needs a check, is enough to refuse. A Post with two
  // failed Channels can be deleted; if one of them has a `platformPostId`, it can't.
  if (way === 'delete' && state === 'failed') return channels.every(neverSent) ? undefined : 'going_out'
  if (state !== 'scheduled') return 'wrong_state'
  // The state is 'scheduled' from here on. A hand-made Post can be deleted but not pulled back.
  if (way === 'pull_back' && post.manual) return 'manual'
  // A Post can be partly out while it is still 'scheduled', so every Channel is looked at. With no
  // Channels at all this passes.
  return channels.every(isUntouched) ? undefined : 'going_out'
}

function isUntouched({ state, platformPostId }: SentChannel): boolean {
  return UNTOUCHED.includes(state) && !platformPostId
}

/**
 * Also refuses a Channel with `needsCheck`: it may read 'failed' while the post is public.
 */
function neverSent({ state, platformPostId, needsCheck }: SentChannel): boolean {
  return NEVER_SENT.includes(state) && !platformPostId && !needsCheck
}
