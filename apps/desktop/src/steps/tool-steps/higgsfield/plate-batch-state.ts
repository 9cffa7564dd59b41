import { rounded } from '@vellora/records/core/rounding.ts'
import type { PaidJob } from '@vellora/records/making/journal/journal-entry.ts'
import type { PlateListEntry } from '@vellora/records/making/paid/plate-list.ts'
import type { PlateOrder } from '@vellora/records/steps/tools/higgsfield-plate.ts'
import type { Clock } from '../../../base/clock.ts'
import type { PaidJobOptions } from '../../../runner/paid/paid-job.ts'
import type { StepContext } from '../../../runner/run-types.ts'
import type { McpConnection } from '../../../tool-accounts/mcp-client.ts'
import type { LibraryPictures } from './hero-picture.ts'

export type PlateBatchOptions = PaidJobOptions & {
  /** The Post's Higgsfield Credit cap; without it, the cost hold's is used. */
  readonly creditCap?: number | undefined
  readonly clock: Pick<Clock, 'wait'>
  readonly pictures?: LibraryPictures | undefined
}

/** The first input is the plate list; the output is a folder. */
export type PlateBatchContext = Omit<
  StepContext,
  'postFolder' | 'recordGrok' | 'recordAssets' | 'recordAiUse'
> & { readonly stepId: string }

/** `index` is its place in the whole list, also when only some plates are painted. */
export type BatchPlate = PlateListEntry & PlateOrder & { readonly index: number }

/** What an attempt knows of the Member's money. The sentence of its failure is made from this. */
export type Ledger = {
  /** Every job of the step, in this attempt or before; one whose credits were given back cost 0. */
  readonly paid: PaidJob[]
  /** How many of them the journal holds. */
  journaled: number
  hasOrdered: boolean
  /** The balance before this attempt's first order, if Higgsfield said it. */
  balance?: number | undefined
  /** What this attempt has ordered, and what of it has come back. */
  ordered: number
  cameBack: number
  /** An order is out, and nothing says yet what became of it. */
  mayBeCharged: boolean
  /** An earlier job whose plate cannot be collected. */
  lostJob?: PaidJob['ids']
}

/** One attempt of a batch, on its open connection. */
export type Batch = {
  readonly options: PlateBatchOptions
  readonly context: PlateBatchContext
  readonly mcp: McpConnection
  readonly cap: number
  readonly ledger: Ledger
  /** Fires at a stop, at the time limit, and when the batch ends. */
  readonly signal: AbortSignal
}

export function plateJobOf({ name }: BatchPlate, jobId: string, credits: number): PaidJob {
  return { tool: 'higgsfield', ids: { job_id: jobId, plate: name }, credits }
}

/** The job that was paid for a plate last. */
export function latestJob({ paid }: Ledger, { name }: BatchPlate): PaidJob | undefined {
  return paid.findLast(job => job.ids.plate === name)
}

export function creditsPaid({ paid }: Pick<Ledger, 'paid'>): number {
  return paid.reduce((sum, { credits }) => sum + credits, 0)
}

/**
 * Notes that a job failed, so that nobody waits for its plate. It counts as free if the balance shows that its credits
 * came back; returns whether it does. More than this attempt has ordered can't have: then somebody has topped the
 * account up.
 */
export async function recordFailed(
  { ledger, context }: Batch,
  job: PaidJob,
  now: number | null,
): Promise<boolean> {
  const { balance, ordered, cameBack } = ledger
  const back = balance === undefined || now === null ? 0 : rounded(now - balance + ordered)
  const isFree = job.credits > 0 && back >= rounded(cameBack + job.credits) && back <= rounded(ordered)
  if (isFree) ledger.cameBack += job.credits
  const failed: PaidJob = { ...job, ...(isFree && { credits: 0 }), failed: true }
  ledger.paid.splice(ledger.paid.indexOf(job), 1, failed)
  await context.recordJob(failed, { stillOrdering: true })
  return isFree
}

/** Counts jobs as paid for, then writes them to the journal. */
export async function recordPaid(
  { ledger, context }: Batch,
  jobs: readonly PaidJob[],
  stillOrdering = false,
): Promise<void> {
  ledger.hasOrdered = true
  ledger.paid.push(...jobs)
  await context.recordJob(jobs, { stillOrdering })
  ledger.journaled += jobs.length
}
