import type { PaidJob } from '@vellora/records/making/journal/journal-entry.ts'
import { messageOf } from '../../base/error-message.ts'
import { howLong } from '../../base/how-long.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import type { ToolAccountRecord } from '../../tool-accounts/accounts.ts'
import { isRetryable, wasRefused } from '../../tool-accounts/mcp-errors.ts'
import {
  CostApprovalNeeded,
  CreditCapReached,
  costToolOf,
  MayHaveCharged,
  OrderHeldBack,
  pauseKindOf,
  ToolPaused,
  UncollectableJob,
  withFullStop,
} from '../step-failures.ts'
import type { PaidJobTool } from './paid-job.ts'

/** How far a paid job is with the Member's money. */
export type JobAtHand = {
  /**
   * `before`: this try has paid for nothing. `resuming`: it waits for what an earlier one paid for. `ordering`: the
   * order is out. `paid`: the tool has a job of this try.
   */
  phase: 'before' | 'resuming' | 'ordering' | 'paid'
  /** The job that was paid for last, and why the journal lacks it, if it does. */
  paid?: { readonly job: PaidJob; readonly notWritten?: string } | undefined
}

export type FailedJob = {
  readonly tool: PaidJobTool
  readonly account: ToolAccountRecord
  readonly timeoutMs: number
  /** Fires at the Member's stop and at the time limit. */
  readonly stop: AbortSignal
  /** Fires at the Member's stop alone. */
  readonly stopped: AbortSignal
  readonly job: JobAtHand
}

/** What a paid step throws for what went wrong: by its type, whether trying again may help or could pay twice. */
export function paidJobFailure(error: unknown, failed: FailedJob): Error {
  if (
    error instanceof CreditCapReached ||
    error instanceof CostApprovalNeeded ||
    error instanceof MayHaveCharged ||
    (error instanceof OrderHeldBack && !failed.stopped.aborted)
  ) {
    return error
  }
  const { tool, account, stop, stopped, job } = failed
  const { phase, paid } = job
  const isLost = phase === 'ordering' && !wasRefused(error)
  const pause = stop.aborted ? undefined : pauseKindOf(error, { maybeCharged: phase === 'ordering' })
  const isEmptied = pause === 'credits' && phase === 'paid'
  const message = [
    isLost || paid ? withFullStop(firstSentence(error, failed)) : firstSentence(error, failed),
    ...(isLost ? [lostWords(failed)] : []),
    ...(paid && !isEmptied ? [paidWords(paid, failed)] : []),
  ].join(' ')

  const costTool = costToolOf(account.id)
  const options = { cause: error }
  if (pause && costTool) return new ToolPaused(pause, costTool, message, options)
  if (isLost && !tool.check && !stop.aborted && costTool)
    return new MayHaveCharged(costTool, message, options)
  const isOutOfTime = stop.aborted && !stopped.aborted
  const mayTryAgain = {
    before: isRetryable(error),
    ordering: !isLost && isRetryable(error),
    resuming: isRetryable(error) || isOutOfTime,
    paid: false,
  }[phase]
  if (mayTryAgain) return new Error(message, options)
  return phase === 'resuming' && paid && !stop.aborted && costTool
    ? new UncollectableJob(costTool, message, paid.job.ids, options)
    : new PermanentStepFailure(message, options)
}

function firstSentence(error: unknown, { tool, account, timeoutMs, stop, stopped }: FailedJob): string {
  if (stopped.aborted) return `Making was stopped before the ${tool.what} was ready.`
  if (stop.aborted) {
    return `${account.name} had not finished the ${tool.what} after ${howLong(timeoutMs)}, so Vellora stopped waiting for it.`
  }
  return messageOf(error)
}

function lostWords({ tool, account: { name } }: FailedJob): string {
  const next = tool.check
    ? `Retry step checks ${name}'s credits and recent jobs before it orders again.`
    : 'Nothing was ordered again.'
  return `${name} may have ${tool.did} and charged for the ${tool.what}. ${next}`
}

function paidWords(
  { job: { ids, credits }, notWritten }: NonNullable<JobAtHand['paid']>,
  { tool: { what }, account: { name } }: FailedJob,
): string {
  const named = Object.entries(ids)
    .map(([id, value]) => `${id} ${[value].flat().join(', ')}`)
    .join('; ')
  const paidFor = `The ${what} was paid for (${credits} ${credits === 1 ? 'credit' : 'credits'})`
  return notWritten === undefined
    ? `${paidFor}, and its job (${named}) is in the Post's journal.`
    : `${paidFor}, but Vellora could not write its job (${named}) to the Post's journal (${notWritten}). Keep these ids: ${name} can find the ${what} by them.`
}
