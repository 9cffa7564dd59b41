import { valueRead } from '@vellora/records/core/parsed.ts'
import type { OrderMark } from '@vellora/records/making/journal/journal-entry.ts'
import { settleOrdering } from '../../../runner/paid/settle-ordering.ts'
import { MayHaveCharged } from '../../../runner/step-failures.ts'
import { askAboutPlate, HIGGSFIELD_EVIDENCE } from './higgsfield-calls.ts'
import { askPlatePrice } from './plate-batch-orders.ts'
import { type Batch, type BatchPlate, latestJob, plateJobOf, recordPaid } from './plate-batch-state.ts'

/** Finds out what became of an order whose answer never came, and adopts the jobs that it made. */
export async function settleEarlierOrder(
  batch: Batch,
  plates: readonly BatchPlate[],
  mark: OrderMark,
): Promise<void> {
  const { options, context, mcp, signal, ledger } = batch
  const wanted: BatchPlate[] = []
  for (const plate of plates) if (await isInQuestion(batch, plate, mark)) wanted.push(plate)
  const [first] = wanted
  if (!first) return context.clearOrdering()
  const settled = await settleOrdering({
    mark,
    mcp,
    evidence: HIGGSFIELD_EVIDENCE,
    wanted,
    known: ledger.paid.map(({ ids }) => ids.job_id),
    accountName: options.account.name,
    what: 'plate',
    stop: signal,
    arrivesMs: options.orderArrivesMs,
  })
  if (settled.kind === 'ask') throw new MayHaveCharged(settled.why, 'higgsfield')
  if (settled.kind === 'order_again') return context.clearOrdering()
  const price = await askPlatePrice(batch, first)
  await recordPaid(
    batch,
    settled.found.map(({ wanted: plate, recent }) => plateJobOf(plate, recent.id, price)),
  )
}

/** A plate whose job failed may have been ordered again by the lost order, so that job does not settle it. */
async function isInQuestion({ ledger, mcp }: Batch, plate: BatchPlate, mark: OrderMark): Promise<boolean> {
  const job = latestJob(ledger, plate)
  if (!mark.plates) return !job
  if (!mark.plates.includes(plate.name)) return false
  return !job || valueRead(await askAboutPlate(mcp, job.ids, plate.index))?.state === 'failed'
}
