import { join } from 'node:path'
import { writeWhole } from '../../../files/write-atomically.ts'
import { download } from '../../../runner/paid/paid-download.ts'
import { notOnDisk } from '../../../runner/paid/paid-job.ts'
import { waitForJob } from '../../../runner/paid/paid-job-wait.ts'
import type { McpConnection } from '../../../tool-accounts/mcp-client.ts'
import { callError } from '../../../tool-accounts/mcp-errors.ts'
import { askAboutPlate, HIGGSFIELD_EVIDENCE, PLATE_FILE } from './higgsfield-calls.ts'
import { type Batch, type BatchPlate, latestJob, recordFailed } from './plate-batch-state.ts'

export type Outcome = { readonly plate: BatchPlate } & (
  | { readonly kind: 'written' }
  | {
      readonly kind: 'failed'
      readonly turnedDown: boolean
      readonly hasNoPicture: boolean
      /** Its credits came back. */
      readonly isFree: boolean
    }
  | { readonly kind: 'error'; readonly error: unknown }
)

export type Collector = ReturnType<typeof createCollector>

/** Waits for paid plates side by side and writes each into the step's folder. */
export function createCollector(batch: Batch, reportWritten: (count: number) => void) {
  const tasks = new Map<BatchPlate, Promise<void>>()
  const finished: Outcome[] = []
  let written = 0

  async function run(plate: BatchPlate): Promise<void> {
    const outcome = await collect(batch, plate).catch((error): Outcome => ({ plate, kind: 'error', error }))
    finished.push(outcome)
    if (outcome.kind === 'written') reportWritten(++written)
  }

  return {
    /** Counts a finished plate too, until its outcome is taken. */
    running: () => tasks.size,
    start: (plate: BatchPlate) => void tasks.set(plate, run(plate)),
    takeOutcomes(): readonly Outcome[] {
      for (const { plate } of finished) tasks.delete(plate)
      return finished.splice(0)
    },
    /** Resolves once an outcome waits to be taken; never while nothing is running. */
    anyFinished: () => Promise.race(tasks.values()),
    settled: () => Promise.allSettled(tasks.values()),
  }
}

async function collect(batch: Batch, plate: BatchPlate): Promise<Outcome> {
  const { options, context, mcp, ledger, signal } = batch
  const { account, minPollMs, downloadRetryMs: retryMs, maxDownloadBytes: maxBytes } = options
  const job = latestJob(ledger, plate)
  const ids = job?.ids ?? {}
  const poll = (connection: McpConnection) => askAboutPlate(connection, ids, plate.index)
  const ended = await waitForJob({ poll }, mcp, ids, { stop: signal, minPollMs })
  if (ended.state === 'failed') {
    const { turnedDown, charged: hasNoPicture = false } = ended
    const now = hasNoPicture ? null : await HIGGSFIELD_EVIDENCE.balance(mcp)
    const isFree = job !== undefined && (await recordFailed(batch, job, now))
    return { plate, kind: 'failed', turnedDown, hasNoPicture, isFree }
  }
  const bytes = await download(PLATE_FILE, account, ended.url, { stop: signal, retryMs, maxBytes })
  await writeWhole(join(context.output, `${plate.name}.png`), bytes).catch((cause: unknown) => {
    const why = notOnDisk(PLATE_FILE.what, cause)
    // Retryable: the job is not lost, and must not be offered for ordering again.
    throw callError(why, false, { retryable: true, cause })
  })
  return { plate, kind: 'written' }
}
