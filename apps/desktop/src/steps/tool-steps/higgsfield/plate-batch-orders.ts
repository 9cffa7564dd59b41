import { type Sentence, sentence, sentences } from '@vellora/records/core/sentence.ts'
import { isRateLimit } from '@vellora/records/making/ai/rate-limit.ts'
import type { PaidJob } from '@vellora/records/making/journal/journal-entry.ts'
import { readSubmittedPlates } from '@vellora/records/making/paid/plate-orders.ts'
import { plateJobInCost, readPlateCost } from '@vellora/records/steps/tools/higgsfield-plate.ts'
import { WordedError } from '../../../base/worded-error.ts'
import { forgetOrder, markOrder } from '../../../runner/paid/mark-order.ts'
import { madeWhenAsked } from '../../../runner/paid/paid-job.ts'
import { usable } from '../../../runner/step-io.ts'
import { callTextOf, isRetryable, wasRefused } from '../../../tool-accounts/mcp-errors.ts'
import { failureText } from '../../../tool-accounts/sign-in-errors.ts'
import { HIGGSFIELD_EVIDENCE, PLATE_FILE, sendOrder, sendPriceCall } from './higgsfield-calls.ts'
import { type Batch, type BatchPlate, plateJobOf, recordPaid } from './plate-batch-state.ts'

export type OrderResult = {
  /** Their jobs are in the journal. */
  readonly ordered: readonly BatchPlate[]
  /** Higgsfield was asked too much at once; they may be ordered again after a pause. */
  readonly refused: readonly BatchPlate[]
}

export async function askPlatePrice(batch: Batch, plate: BatchPlate): Promise<number> {
  const answer = await sendPriceCall(batch.mcp, plate)
  const made = plateJobInCost(answer)
  if (!made) return usable(readPlateCost(answer))
  const { name } = batch.options.account
  if (made.ids) await recordPaid(batch, [plateJobOf(plate, made.ids.job_id, made.credits ?? 0)])
  throw new WordedError(
    madeWhenAsked({ name, did: 'made', what: PLATE_FILE.what, isKnown: Boolean(made.ids) }),
  )
}

/** Sends one order. The journal has its mark before it goes out, and its jobs before this returns. */
export async function orderPlates(
  batch: Batch,
  plates: readonly BatchPlate[],
  price: number,
): Promise<OrderResult> {
  const { context, ledger, mcp, signal } = batch
  const balance = await HIGGSFIELD_EVIDENCE.balance(mcp)
  await markOrder(
    context,
    {
      tool: 'higgsfield',
      price,
      ...(balance !== null && { balance }),
      plates: plates.map(({ name }) => name),
    },
    'it did not order these plates: nothing more was paid for',
    signal,
  )
  if (ledger.ordered === 0) ledger.balance = balance ?? undefined
  const { hasOrdered } = ledger
  ledger.hasOrdered = true
  ledger.mayBeCharged = true
  let answer: unknown
  try {
    answer = await sendOrder(mcp, plates)
  } catch (error) {
    if (!wasRefused(error)) throw error
    ledger.mayBeCharged = false
    await forgetOrder(batch.context)
    if (!isRetryable(error) && !isRateLimit(callTextOf(error))) throw error
    ledger.hasOrdered = hasOrdered
    return { ordered: [], refused: plates }
  }
  ledger.mayBeCharged = false
  return takeAnswer(batch, plates, price, answer)
}

async function takeAnswer(
  batch: Batch,
  plates: readonly BatchPlate[],
  price: number,
  answer: unknown,
): Promise<OrderResult> {
  const indices = plates.map(({ index }) => index)
  const fates = readSubmittedPlates(answer, indices)
  const those = (kind: (typeof fates)[number]['kind']) => plates.filter((_, at) => fates[at]?.kind === kind)
  const jobs: PaidJob[] = []
  const rejections: Sentence[] = []
  for (const [at, plate] of plates.entries()) {
    const fate = fates[at]
    if (fate?.kind === 'job') jobs.push(plateJobOf(plate, fate.jobId, price))
    if (fate?.kind === 'rejected') {
      const values = { name: plate.name, said: fate.why }
      rejections.push(sentence('Higgsfield would not paint plate "{name}": {said}', values))
    }
  }
  batch.ledger.ordered += jobs.length * price
  const unclear = those('unclear')
  if (jobs.length > 0) await recordOrdered(batch, jobs, unclear.length > 0)
  else if (unclear.length === 0) await forgetOrder(batch.context)
  if (unclear.length > 0) {
    batch.ledger.mayBeCharged = true
    const names = unclear.map(({ name }) => `"${name}"`).join(', ')
    throw new WordedError(
      sentence("{name}'s answer did not say what became of plate {names}.", {
        name: batch.options.account.name,
        names,
      }),
    )
  }
  if (rejections.length > 0) throw new WordedError(sentences(...rejections))
  return { ordered: those('job'), refused: those('refused') }
}

async function recordOrdered(batch: Batch, jobs: readonly PaidJob[], stillOrdering: boolean): Promise<void> {
  await recordPaid(batch, jobs, stillOrdering).catch((cause: unknown) => {
    const list = jobs.map(({ ids }) => `plate "${ids.plate}": job ${ids.job_id}`).join('; ')
    const { name } = batch.options.account
    throw new WordedError(
      sentences(
        sentence(
          jobs.length === 1
            ? "Vellora could not write a job to the Post's journal ({problem})."
            : "Vellora could not write jobs to the Post's journal ({problem}).",
          { problem: failureText(cause) },
        ),
        sentence('Keep these ids: {name} can find the plates by them. {jobs}.', { name, jobs: list }),
      ),
      { cause },
    )
  })
}
