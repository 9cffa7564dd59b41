import { isText } from '@vellora/records/core/parsed.ts'
import { t } from '@vellora/records/core/words.ts'
import { costNumber } from '@vellora/records/costs/cost-words.ts'
import { messageOf } from '../../../base/error-message.ts'
import { howLong } from '../../../base/how-long.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import {
  CostApprovalNeeded,
  CreditCapReached,
  MayHaveCharged,
  OrderHeldBack,
  pauseKindOf,
  ToolPaused,
  UncollectableJob,
  withFullStop,
} from '../../../runner/step-failures.ts'
import { isRetryable } from '../../../tool-accounts/mcp-errors.ts'
import { creditsPaid, type Ledger, type PlateBatchOptions } from './plate-batch-state.ts'

type FailedBatch = {
  readonly options: PlateBatchOptions
  readonly ledger: Ledger
  /** Fires at the Member's stop and at the time limit. */
  readonly stop: AbortSignal
  /** Fires at the Member's stop alone. */
  readonly stopped: AbortSignal
}

/** What a batch throws for what went wrong. Its type says whether trying again may help or could pay twice. */
export function batchFailure(error: unknown, failed: FailedBatch): Error {
  const { ledger, stop, stopped } = failed
  if (!stop.aborted && (error instanceof CostApprovalNeeded || error instanceof MayHaveCharged)) return error
  // What is ordered of the batch already is no reason to give the Post up for it.
  if (!stopped.aborted && error instanceof OrderHeldBack) return error
  const message = failureMessage(error, failed)
  const cause = { cause: error }
  if (!stop.aborted) {
    if (error instanceof CreditCapReached) return new CreditCapReached(error.reason, message, cause)
    const pause = pauseKindOf(error, { maybeCharged: ledger.mayBeCharged })
    if (pause) return new ToolPaused(pause, 'higgsfield', message, cause)
  }
  const isOutOfTime = stop.aborted && !stopped.aborted
  if (!ledger.hasOrdered && (isRetryable(error) || isOutOfTime)) return new Error(message, cause)
  return ledger.lostJob && !stop.aborted
    ? new UncollectableJob('higgsfield', message, ledger.lostJob, cause)
    : new PermanentStepFailure(message, cause)
}

function failureMessage(error: unknown, failed: FailedBatch): string {
  const { ledger, options } = failed
  const { name } = options.account
  const more = [
    ledger.mayBeCharged &&
      `${name} may have made and charged for these plates. Retry step checks ${name}'s credits and recent jobs before it orders again.`,
    paidWords(ledger),
  ].filter(isText)
  const first = firstSentence(error, failed)
  return more.length > 0 ? [withFullStop(first), ...more].join(' ') : first
}

function firstSentence(error: unknown, { options, stop, stopped }: FailedBatch): string {
  if (stopped.aborted) return 'Making was stopped before the plates were ready.'
  if (!stop.aborted) return messageOf(error)
  return `${options.account.name} had not finished the plates after ${howLong(options.timeoutMs)}, so Vellora stopped waiting for them.`
}

/** Nothing when no plate is paid for. */
function paidWords({ paid, journaled }: Ledger): string {
  const plates = paid.filter(({ credits }) => credits > 0).length
  if (plates === 0) return ''
  const credits = costNumber(creditsPaid({ paid }))
  const paidFor = t('Plates that are paid for: {plates} ({credits} credits).', { plates, credits })
  const lost = paid.length - journaled
  return lost === 0
    ? `${paidFor} ${t('Making again does not pay for them a second time.')}`
    : `${paidFor} Vellora could not note ${lost} of them on this computer.`
}
