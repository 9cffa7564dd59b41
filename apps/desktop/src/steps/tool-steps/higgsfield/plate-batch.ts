import { copyFile, mkdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { repaintPrompt } from '@vellora/records/checks/fixes/fix-notes.ts'
import { isNotNegative } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { readPlateList } from '@vellora/records/making/paid/plate-list.ts'
import type { HiggsfieldPlates } from '@vellora/records/steps/tools/higgsfield-step.ts'
import { systemClock } from '../../../base/clock.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { sizeIfThere } from '../../../files/file-size.ts'
import { DEFAULT_DOWNLOAD_RETRY_MS, DEFAULT_MAX_PICTURE_BYTES } from '../../../runner/paid/paid-download.ts'
import { DEFAULT_MIN_POLL_MS } from '../../../runner/paid/paid-job-wait.ts'
import { SIGN_IN_SLACK_MS, usableSignIn } from '../../../runner/paid/tool-call.ts'
import { exists } from '../../../runner/run-step.ts'
import { atStep, usable } from '../../../runner/step-io.ts'
import { HIGGSFIELD } from '../../../tool-accounts/accounts.ts'
import { connectToMcp, type McpConnection } from '../../../tool-accounts/mcp-client.ts'
import { signInTokens } from '../../../tool-accounts/sign-in-renewal.ts'
import { sendHeroPicture } from './hero-picture.ts'
import { type Collector, createCollector } from './plate-batch-collector.ts'
import { batchFailure } from './plate-batch-failure.ts'
import { paintPlates } from './plate-batch-loop.ts'
import { settleEarlierOrder } from './plate-batch-settling.ts'
import type { Batch, BatchPlate, Ledger, PlateBatchContext, PlateBatchOptions } from './plate-batch-state.ts'

export type PlateBatchDeps = Pick<PlateBatchOptions, 'store'> & Partial<PlateBatchOptions>

const PLATE_BATCH_TIMEOUT_MS = 20 * 60_000

/** Fills in the defaults. */
export function plateBatchOptions(deps: PlateBatchDeps): PlateBatchOptions {
  return {
    account: HIGGSFIELD,
    timeoutMs: PLATE_BATCH_TIMEOUT_MS,
    minPollMs: DEFAULT_MIN_POLL_MS,
    downloadRetryMs: DEFAULT_DOWNLOAD_RETRY_MS,
    maxDownloadBytes: DEFAULT_MAX_PICTURE_BYTES,
    clock: systemClock,
    ...deps,
  }
}

/**
 * Paints a list of plates into a folder. Each job is in the journal before its plate is waited for, so a later
 * attempt collects what was paid for and orders only the rest.
 */
export async function runPlateBatch(
  call: HiggsfieldPlates,
  options: PlateBatchOptions,
  context: PlateBatchContext,
): Promise<void> {
  const cap = options.creditCap ?? context.cost?.creditCaps?.higgsfield
  // What was said OK to may be all that holds it.
  if (cap !== Infinity && !isNotNegative(cap)) {
    throw new PermanentStepFailure(
      sentence(
        'Step "{id}" paints a batch of plates, and Vellora has no Higgsfield credit cap to hold it to, so nothing was ordered.',
        { id: context.stepId },
      ),
    )
  }
  const listed = await readPlates(call, context)
  const unbought = await withoutBought(listed, call, context)
  if (unbought.length === 0) return
  const plates = await stillToPaint(unbought, context)
  if (plates.length === 0) {
    const names = context.repaint?.map(name => `"${name}"`).join(', ')
    return context.recordNote(
      `No plate was painted again: the list has no plate named ${names}, and every other plate is still there.`,
    )
  }
  await context.recordSize({ unit: 'plates', count: plates.length })
  const total = plates.length
  const reportWritten = (done: number) =>
    context.reportProgress({ count: { unit: 'plates', done, total }, fill: done / total })
  reportWritten(0)

  const { account, store, timeoutMs, timeLimit = AbortSignal.timeout } = options
  const signIn = await usableSignIn(account, store, { marginMs: timeoutMs + SIGN_IN_SLACK_MS })
  const stop = AbortSignal.any([context.signal, timeLimit(timeoutMs)])
  const halt = new AbortController()
  const signal = AbortSignal.any([stop, halt.signal])
  const paid = context.earlierJobs.filter(job => job.tool === 'higgsfield')
  const ledger: Ledger = {
    paid,
    journaled: paid.length,
    hasOrdered: false,
    ordered: 0,
    cameBack: 0,
    mayBeCharged: false,
  }
  let mcp: McpConnection | undefined
  let collector: Collector | undefined
  try {
    mcp = await connectToMcp(account, signInTokens(account, store, signIn), signal)
    const batch: Batch = { options, context, mcp, cap, ledger, signal }
    const ready = await withHero(batch, plates, call.reference)
    const { earlierOrdering } = context
    if (earlierOrdering?.tool === 'higgsfield') await settleEarlierOrder(batch, ready, earlierOrdering)
    collector = createCollector(batch, reportWritten)
    await paintPlates(batch, ready, collector)
  } catch (error) {
    throw batchFailure(error, { options, ledger, stop, stopped: context.signal })
  } finally {
    halt.abort()
    await collector?.settled()
    await mcp?.close()
  }
}

async function readPlates(
  { promptEnd, ...look }: HiggsfieldPlates,
  { inputs: [list = ''], stepId }: PlateBatchContext,
): Promise<readonly BatchPlate[]> {
  const entries = usable(readPlateList(await readFile(list, 'utf8')), atStep(stepId))
  return entries.map((entry, index) => ({
    ...look,
    ...entry,
    prompt: promptEnd === undefined ? entry.prompt : `${entry.prompt.trimEnd()} ${promptEnd}`,
    index,
  }))
}

/** Takes the pictures of the plates that were ordered the same before, and returns the others. */
async function withoutBought(
  plates: readonly BatchPlate[],
  call: HiggsfieldPlates,
  context: PlateBatchContext,
): Promise<readonly BatchPlate[]> {
  const { bought, output } = context
  if (!bought) return plates
  const before = await readPlates(call, { ...context, inputs: bought.inputs }).catch(() => [])
  const left: BatchPlate[] = []
  for (const plate of plates) {
    const same = before.find(
      ({ prompt, character }) => prompt === plate.prompt && character === plate.character,
    )
    const picture = same && join(bought.output, `${same.name}.png`)
    if (picture && (await exists(picture))) {
      await mkdir(output, { recursive: true })
      await copyFile(picture, join(output, `${plate.name}.png`))
    } else left.push(plate)
  }
  return left
}

/** In a repaint: the named plates, and those whose file is gone. */
async function stillToPaint(
  plates: readonly BatchPlate[],
  { repaint, output, fixes }: PlateBatchContext,
): Promise<readonly BatchPlate[]> {
  if (!repaint) return plates
  const sizes = await Promise.all(plates.map(({ name }) => sizeIfThere(join(output, `${name}.png`))))
  return plates
    .filter(({ name, index }) => repaint.includes(name) || sizes[index] === undefined)
    .map(plate => ({ ...plate, prompt: repaintPrompt(plate.prompt, plate.name, fixes) }))
}

async function withHero(
  { mcp, signal, options: { account, pictures }, context: { recordNote } }: Batch,
  plates: readonly BatchPlate[],
  reference: string | undefined,
): Promise<readonly BatchPlate[]> {
  if (reference === undefined || !plates.some(plate => plate.character)) return plates
  const referenceMedia = await sendHeroPicture(reference, {
    mcp,
    account,
    pictures,
    recordNote,
    signal,
  })
  if (referenceMedia === undefined) return plates
  return plates.map(plate => (plate.character ? { ...plate, referenceMedia } : plate))
}
