/*
 * Reads what the online service answers about a Post that waits for an OK to an extra cost, and
 * puts its refusals into words. `readSheetCostWait` takes in the wait itself. The answer to an OK
 * is read by `readOkedCost` when it was taken and by `readCostApprovalRefused` when it was not,
 * and `costApprovalRefusalText` turns a refusal and the Post's state into a sentence.
 */
import {
  fieldsOf,
  isNotNegative,
  isOneOf,
  type ReadResult,
  unreadable,
  valueRead,
} from '../../core/parsed.ts'
import { by, nullIfAbsent, type Read, readerOf } from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import { readCostWait } from '../../making/paid/cost-wait.ts'
import { isSheetMaker } from '../../posts/maker-words.ts'
import { type Refusal, readRefusal } from '../../posts/post-refusal.ts'
import { MAKING_STATES, type PostState } from '../../posts/post-states.ts'
import { readLetGone } from './let-go.ts'

/**
 * The type and the runtime check both come from this list, so a code added here does not compile
 * until `REFUSAL_TEXTS` has a sentence for it.
 */
const COST_APPROVAL_REFUSALS = ['not_maker', 'not_making', 'not_waiting', 'wait_changed'] as const
export type CostApprovalRefusal = (typeof COST_APPROVAL_REFUSALS)[number]

/**
 * 'not_waiting' is left out because its sentence depends on the state of the Post.
 */
const REFUSAL_TEXTS: Readonly<Record<Exclude<CostApprovalRefusal, 'not_waiting'>, string>> = {
  not_maker:
    "Only this Post's Maker can OK the extra cost: it is paid on their computer, with their accounts.",
  not_making: 'This Post is not being made, so there is nothing to pause.',
  wait_changed: 'What the Post waits for changed while you were looking. Look at it again before you OK it.',
}

const MADE_AGAIN = 'This Post is already being made again. Look at it again.'

/** Why a Post does not wait for cost approval, by the state it is in. */
const NOT_WAITING_TEXTS: Readonly<Partial<Record<PostState, string>>> = {
  creating: MADE_AGAIN,
  changes_requested: MADE_AGAIN,
  unclaimed: 'This Post was let go. Pick it up to make it again.',
  expired: "This Post Expired: it reached its publish time before the extra was OK'd.",
  failed: 'This Post Failed, so there is nothing to OK.',
}

/** What a Post waits for when a step costs more than was approved. */
export const readSheetCostWait = readerOf({
  wait: by(value => valueRead(readCostWait(value))),
  /** The Post's Credit cap for that tool. */
  creditCap: nullIfAbsent(isNotNegative),
  maker: isSheetMaker,
})
export type SheetCostWait = Read<typeof readSheetCostWait>

export function costApprovalRefusalText(refusal: CostApprovalRefusal, state: PostState | null): string {
  if (refusal !== 'not_waiting') return t(REFUSAL_TEXTS[refusal])
  // A null state, or one without its own sentence such as 'needs_approval', falls through to the
  // general text below.
  const known = state === null ? undefined : NOT_WAITING_TEXTS[state]
  return t(known ?? 'This Post is not waiting for cost approval any more. Look at it again.')
}

export function readCostApprovalRefused(body: unknown): Refusal<CostApprovalRefusal> | null {
  return readRefusal(body, COST_APPROVAL_REFUSALS)
}

/**
 * The answer has to name the Post that was asked about and put it in one of `MAKING_STATES`. For
 * 'p1', 'creating' is a yes, while 'scheduled' is unreadable even though the id matches.
 */
export function readOkedCost(
  body: unknown,
  postId: string,
): ReadResult<{ readonly id: string; readonly state: (typeof MAKING_STATES)[number] }> {
  const { id, state } = fieldsOf(body)
  return id === postId && isOneOf(MAKING_STATES, state)
    ? { ok: true, value: { id: postId, state } }
    : unreadable(t('The online service did not say the Post carries on.'))
}

/** Stopping lets the Post go. */
export const readStoppedCost = readLetGone
