import { mkdir } from 'node:fs/promises'
import { isText } from '@vellora/records/core/parsed.ts'
import { rounded } from '@vellora/records/core/rounding.ts'
import { type Sentence, sentence, sentences } from '@vellora/records/core/sentence.ts'
import { spentOn } from '@vellora/records/costs/spent-by-tool.ts'
import {
  HIGGSFIELD_JOBS_AT_ONCE,
  howManyToOrder,
  pauseAfterRefusals,
} from '@vellora/records/making/paid/plate-orders.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { WordedError } from '../../../base/worded-error.ts'
import { ORDERED_AGAIN } from '../../../runner/paid/paid-job-wait.ts'
import { CreditCapReached } from '../../../runner/step-failures.ts'
import { isRetryable } from '../../../tool-accounts/mcp-errors.ts'
import type { Collector, Outcome } from './plate-batch-collector.ts'
import { askPlatePrice, orderPlates } from './plate-batch-orders.ts'
import { type Batch, type BatchPlate, creditsPaid, latestJob } from './plate-batch-state.ts'

/** Moderation refusals of one plate that end the step. */
const TURNED_DOWN_TRIES = 3

type FailedPlate = Extract<Outcome, { kind: 'failed' }>
type TurnDowns = { readonly count: number; readonly areFree: boolean }

/** Orders the plates that have no job and collects all of them, with a bounded number in flight. */
export async function paintPlates(
  batch: Batch,
  plates: readonly BatchPlate[],
  collector: Collector,
): Promise<void> {
  const { ledger, signal } = batch
  const toCollect = plates.filter(plate => hasJob(batch, plate))
  const fromBefore = new Set(toCollect)
  const queue = plates.filter(plate => !fromBefore.has(plate))
  const turnDowns = new Map<BatchPlate, TurnDowns>()
  let price: number | undefined
  let refusals = 0

  function requeue(again: readonly BatchPlate[]): void {
    queue.push(...again)
    queue.sort((one, other) => one.index - other.index)
  }

  function take(outcome: Outcome): void {
    const { plate } = outcome
    if (outcome.kind === 'written') return
    if (outcome.kind === 'error') {
      const job = fromBefore.has(plate) && !isRetryable(outcome.error) && latestJob(ledger, plate)
      if (job) ledger.lostJob = job.ids
      throw outcome.error
    }
    if (!fromBefore.delete(plate)) turnDowns.set(plate, countTurnDown(outcome, turnDowns.get(plate)))
    requeue([plate])
  }

  /** Resolves to whether Higgsfield refused any of the order. */
  async function orderMore(first: BatchPlate): Promise<boolean> {
    price ??= await askPlatePrice(batch, first)
    const inFlight = collector.running() + toCollect.length
    const count = countToOrder(batch, { waiting: queue.length, inFlight, price })
    if (count === 0) return false
    const { ordered, refused } = await orderPlates(batch, queue.splice(0, count), price)
    ordered.forEach(collector.start)
    requeue(refused)
    refusals = (ordered.length > 0 ? 0 : refusals) + (refused.length > 0 ? 1 : 0)
    return refused.length > 0
  }

  await mkdir(batch.context.output, { recursive: true })
  for (;;) {
    signal.throwIfAborted()
    collector.takeOutcomes().forEach(take)
    toCollect.splice(0, HIGGSFIELD_JOBS_AT_ONCE - collector.running()).forEach(collector.start)
    const isRefused = queue[0] !== undefined && (await orderMore(queue[0]))
    if (queue.length === 0 && collector.running() === 0) return
    await (isRefused ? pause(batch, refusals, collector) : collector.anyFinished())
  }
}

function hasJob({ ledger }: Batch, plate: BatchPlate): boolean {
  const job = latestJob(ledger, plate)
  if (!job) return false
  if (isText(job.ids.job_id)) return true
  throw new PermanentStepFailure(
    sentence(`The journal's job for plate "{name}" has no job_id.`, { name: plate.name }),
  )
}

/** The plate's moderation refusals with this one. Throws for any other failure, and for the last refusal. */
function countTurnDown(failure: FailedPlate, before: TurnDowns = { count: 0, areFree: true }): TurnDowns {
  const turnDowns = { count: before.count + 1, areFree: before.areFree && failure.isFree }
  if (failure.turnedDown && turnDowns.count < TURNED_DOWN_TRIES) return turnDowns
  throw new WordedError(sentences(whyNotPainted(failure, turnDowns), ORDERED_AGAIN))
}

function whyNotPainted(
  { plate: { name }, turnedDown, hasNoPicture, isFree }: FailedPlate,
  { count, areFree }: TurnDowns,
): Sentence {
  if (hasNoPicture) return sentence('Higgsfield finished the plate "{name}" without a picture.', { name })
  if (turnedDown) {
    const form = areFree
      ? `Higgsfield's moderation turned the plate "{name}" down {count} times, and gave its credits back each time.`
      : `Higgsfield's moderation turned the plate "{name}" down {count} times.`
    return sentence(form, { name, count })
  }
  const form = isFree
    ? 'Higgsfield could not paint the plate "{name}", and gave its credits back.'
    : 'Higgsfield could not paint the plate "{name}".'
  return sentence(form, { name })
}

/** Throws when the Credit cap or the cost OK leaves room for no plate. */
function countToOrder(
  { cap, ledger, options, context: { cost, spentBefore } }: Batch,
  facts: { readonly waiting: number; readonly inFlight: number; readonly price: number },
): number {
  const before = spentOn(spentBefore, 'higgsfield')
  const decision = howManyToOrder({
    ...facts,
    cap,
    spent: cost ? cost.spent('higgsfield') : before + creditsPaid(ledger),
    approved: cost && (cost.approved('higgsfield') ?? 0),
    fixes: options.creditCap === undefined ? cost?.fixes?.higgsfield : undefined,
  })
  if ('count' in decision) return decision.count
  if ('capReached' in decision) {
    const form = '{credits} of that was spent before this step was made again.'
    const remade = before > 0 ? [sentence(form, { credits: rounded(before) })] : []
    throw new CreditCapReached(sentences(decision.capReached, ...remade))
  }
  const { plates, extra } = decision.needsApproval
  const what = plates === 1 ? '1 more plate' : `${plates} more plates`
  throw cost?.approvalFor({ tool: 'higgsfield', what, extra })
}

/** Ends early when a plate finishes, since that frees a place at Higgsfield. */
async function pause({ options, signal }: Batch, refusals: number, collector: Collector): Promise<void> {
  const woken = new AbortController()
  const waited = options.clock.wait(pauseAfterRefusals(refusals), AbortSignal.any([signal, woken.signal]))
  await Promise.race([waited, collector.anyFinished()])
  woken.abort()
}
