/*
 * Covers posting a Post ahead of its time: the question asked before it, the reader for the
 * answer, and the texts for a refusal. One action serves two cases, since a Post that still needs
 * approval is approved by the same step. That is why the refusals of approving are part of
 * `PostNowRefusal` and are read and worded by the approval rules. `emptiedSlotLine` adds what
 * happens to the Slot that the Post leaves behind.
 */
import { entryAccess, entryWords } from '../../actions/action-list.ts'
import { readChannelRefs } from '../../channels/channel-login.ts'
import { isBoolean, isString, isTime } from '../../core/parsed.ts'
import { by, oneOf, type Read, readerOf } from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import type { NamedUser } from '../../people/named-user.ts'
import { goesOutTo } from '../../posts/post-places.ts'
import { type Refusal, readRefusal } from '../../posts/post-refusal.ts'
import { postHasSlot } from '../../posts/post-slot.ts'
import type { PostState } from '../../posts/post-states.ts'
import { homeSlotLabel } from '../../posts/slot-label.ts'
import {
  type ApproveRefusal,
  type ApproveRefusalFacts,
  approveRefusalText,
  readApproveRefused,
} from './approval-rules.ts'
import { waitsForFreeSlot } from './clip-slot.ts'
import type { SeenPart } from './seen-post.ts'

export const POST_NOW_ACCESS = entryAccess('post_now')

/** The states in which an approved Post can be brought forward. */
export const POST_NOW_POST_STATES = ['scheduled', 'publishing'] as const satisfies readonly PostState[]

/**
 * These are the refusals of posting now itself; the type adds those of approving, which can stop
 * the same action.
 */
const POST_NOW_REFUSALS = ['wrong_state', 'nothing_waiting'] as const
export type PostNowRefusal = (typeof POST_NOW_REFUSALS)[number] | ApproveRefusal

/**
 * States without an entry, such as 'scheduled', get the general sentence in `postNowRefusalText`.
 */
const WRONG_STATE_TEXTS: Readonly<Partial<Record<PostState, string>>> = {
  needs_approval: 'This Post is waiting for approval. Approve and post now approves it first.',
  published: 'This Post has already gone out.',
  failed: 'This Post failed, so there is nothing waiting to post. Retry publishes the Channels that failed.',
  expired: 'This Post Expired: its time came before it was made or approved.',
}

const readPosted = readerOf({
  id: isString,
  state: oneOf(POST_NOW_POST_STATES),
  /** Whether it was approved with this. */
  approved: isBoolean,
  at: isTime,
  /** The Channels on which it goes out now. */
  posting: by(readChannelRefs),
})
export type PostedNow = Read<typeof readPosted>

/** What a person is asked before a Post goes out ahead of its time. */
export type PostNowQuestion = {
  /**
   * The title, the intro and the confirm button change when the Post is approved in the same step.
   */
  readonly title: string
  readonly intro: string
  /**
   * The places that complete the intro, which ends in "on:".
   */
  readonly goesTo: readonly string[]
  readonly confirm: string
  readonly leave: string
}

export function postNowRefusalText(
  refusal: PostNowRefusal,
  state: PostState | null,
  approvedBy?: NamedUser,
  changed?: readonly SeenPart[],
): string {
  switch (refusal) {
    case 'wrong_state': {
      // Both an unknown state (null) and a state without its own text end up at the general
      // sentence.
      const known = state === null ? undefined : WRONG_STATE_TEXTS[state]
      return t(known ?? 'Post now is for a Post that is approved and waiting for its time.')
    }
    case 'nothing_waiting':
      return t('Every Channel of this Post is going out or has gone out already.')
    // Whatever is left is a refusal of the approval, and `approvedBy` and `changed` matter only
    // there.
    default:
      return approveRefusalText(refusal, state, approvedBy, changed)
  }
}

export function readPostNowRefused(body: unknown): (Refusal<PostNowRefusal> & ApproveRefusalFacts) | null {
  // The approval reader goes first because its result can carry extra facts for the text. The
  // plain reader gets its turn only when the first finds nothing.
  return readApproveRefused(body) ?? readRefusal(body, POST_NOW_REFUSALS)
}

export function readPostedNow(body: unknown, postId: string): PostedNow | undefined {
  // A well-formed answer about a different Post is dropped as well, so the caller gets undefined
  // both for a broken answer and for a wrong id.
  const posted = readPosted(body)
  return posted?.id === postId ? posted : undefined
}

export function postNowQuestion({
  approving,
  pipelineName,
  ...places
}: Parameters<typeof goesOutTo>[0] & {
  readonly approving: boolean
  readonly pipelineName: string
}): PostNowQuestion {
  // The action list's own words serve a Post that is approved already. When `approving` is set,
  // the question and the button are replaced, but `leave` stays.
  const { question, button, leave } = entryWords('post_now')
  return {
    title: approving ? t('Approve and post now?') : question,
    intro: approving
      ? t('This approves "{pipelineName}" and posts it publicly right away, on:', { pipelineName })
      : t('This posts "{pipelineName}" publicly right away, and not at its time, on:', { pipelineName }),
    goesTo: goesOutTo(places),
    confirm: approving ? t('Approve and post now') : button,
    leave,
  }
}

/** What becomes of the Slot that a Post leaves when it goes out now; null when it leaves none. */
export function emptiedSlotLine(
  post: { readonly slotAt: string; readonly state: PostState; readonly clip?: object },
  now: number,
  timeZone: string,
): string | null {
  const { slotAt } = post
  // No line is shown for a Post without a Slot, for one that still waits for a free Slot, or for a
  // Slot whose time has come. The bound is inclusive: with a Slot at 12:00 and `now` at exactly
  // 12:00 the result is null, and a millisecond earlier it is the sentence.
  if (!postHasSlot(slotAt) || waitsForFreeSlot(post) || Date.parse(slotAt) <= now) return null
  return t('Its Slot stays empty then: {slot}.', { slot: homeSlotLabel(slotAt, now, timeZone) })
}
