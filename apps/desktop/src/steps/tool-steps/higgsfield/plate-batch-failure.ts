import {
  asSentence,
  type Sentence,
  sentence,
  sentenceBy,
  sentences,
  type Wording,
} from '@vellora/records/core/sentence.ts'
import { costNumber } from '@vellora/records/costs/cost-words.ts'
import { howLong } from '../../../base/how-long.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { WordedError, wordingOf } from '../../../base/worded-error.ts'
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
  const wording = failureWording(error, failed)
  const cause = { cause: error }
  if (!stop.aborted) {
    if (error instanceof CreditCapReached) return new CreditCapReached(error.reason, wording, cause)
    const pause = pauseKindOf(error, { maybeCharged: ledger.mayBeCharged })
    if (pause) return new ToolPaused(wording, pause, 'higgsfield', cause)
  }
  const isOutOfTime = stop.aborted && !stopped.aborted
  if (!ledger.hasOrdered && (isRetryable(error) || isOutOfTime)) return new WordedError(wording, cause)
  return ledger.lostJob && !stop.aborted
    ? new UncollectableJob(wording, 'higgsfield', ledger.lostJob, cause)
    : new PermanentStepFailure(wording, cause)
}

function failureWording(error: unknown, failed: FailedBatch): Wording {
  const { ledger, options } = failed
  const { name } = options.account
  const more = [
    ...(ledger.mayBeCharged
      ? [
          sentence('{name} may have made and charged for these plates.', { name }),
          sentence("Retry step checks {name}'s credits and recent jobs before it orders again.", { name }),
        ]
      : []),
    ...paidWords(ledger),
  ]
  const first = firstSentence(error, failed)
  return more.length > 0 ? sentences(withFullStop(first), ...more) : first
}

function firstSentence(error: unknown, { options, ledger, stop, stopped }: FailedBatch): Wording {
  if (stopped.aborted) return 'Making was stopped before the plates were ready.'
  if (!stop.aborted) return wordingOf(error)
  const time = sentenceBy(() => howLong(options.timeoutMs))
  if (!ledger.hasOrdered && ledger.paid.length === 0)
    return sentence('Vellora could not order the plates within {time}.', { time })
  return sentence('{name} had not finished the plates after {time}, so Vellora stopped waiting for them.', {
    name: options.account.name,
    time,
  })
}

/** Empty when no plate is paid for that can be collected. */
function paidWords({ paid, journaled }: Ledger): readonly Sentence[] {
  const toCollect = paid.filter(({ credits, failed }) => credits > 0 && !failed)
  const plates = toCollect.length
  if (plates === 0) return []
  const credits = costNumber(creditsPaid({ paid: toCollect }))
  const lost = paid.length - journaled
  return [
    sentence('Plates that are paid for: {plates} ({credits} credits).', { plates, credits }),
    lost === 0
      ? asSentence('Making again does not pay for them a second time.')
      : sentence('Vellora could not note {lost} of them on this computer.', { lost }),
  ]
}
