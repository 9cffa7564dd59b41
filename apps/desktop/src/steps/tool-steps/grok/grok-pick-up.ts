/*
 * Brings Grok's finished plates into the step's folder and fills what is missing with klein. The
 * asked plates are fetched one by one and marked as `grok` or `missing`, then Grok's report is
 * copied if there is one. The missing ones go through `kleinGaps` and `paintGaps`, and only then
 * is the record of painters written. A note tells which shots were gaps and why.
 */
import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import { plateName } from '@vellora/examples/storybook/plate-prompts.ts'
import { GAP_REASONS, shotsPhrase } from '@vellora/records/checks/fixes/plate-repaint.ts'
import { GROK_DONE_FILE, grokPlateFile } from '@vellora/records/steps/tools/grok-plates.ts'
import type { GrokSent, PlateKey } from '@vellora/records/steps/tools/grok-plates-step.ts'
import type { PlatePainters } from '@vellora/records/steps/tools/plate-painters.ts'
import { writeWhole } from '../../../files/write-atomically.ts'
import { orUnreadable, stoppedError } from '../../../programs/program-failures.ts'
import type { StepContext } from '../../../runner/run-types.ts'
import { toPlate } from '../plate-fitting/to-plate.ts'
import { GROK_REPORT_FILE, writePainters } from '../plates-folder.ts'
import { type KleinDeps, kleinGaps, paintGaps } from './klein-gaps.ts'
import { kleinSentence } from './klein-words.ts'

export type PickUp = (sent: GrokSent, context: StepContext, reference: string) => Promise<void>

type PickUpDeps = KleinDeps & {
  readonly files: (
    wanted: Readonly<Record<'post' | 'request' | 'file', string>>,
  ) => Promise<{ readonly found: true; readonly bytes: Uint8Array } | { readonly found: false }>
}

type PaintedPlate = PlatePainters['plates'][number]

/** For one shot, and for more. */
const GAP_WORDS = {
  not_painted: ['has no picture from Grok', 'have no picture from Grok'],
  unreadable: [
    'has a picture from Grok that could not be read',
    'have pictures from Grok that could not be read',
  ],
}

/** Collects the plates and the report that Grok left, and has klein paint the plates that it did not. */
export function grokPickUp(deps: PickUpDeps): PickUp {
  return async ({ request, plates: asked }, context, reference) => {
    const {
      inputs: [list = ''],
      output,
      signal,
    } = context

    // Asks for the stop signal before each fetch, so a stopped step asks for no further file. A
    // file that Grok did not leave is `undefined`, not an error.
    async function fetchFile(file: string): Promise<Uint8Array | undefined> {
      if (signal.aborted) throw stoppedError()
      const answer = await deps.files({ post: deps.post.postId, request, file })
      return answer.found ? answer.bytes : undefined
    }

    // A plate that is absent or cannot be read is a result here, not a failure: it comes back as
    // `missing` with its reason, and the loop goes on to the next one.
    async function collect({ shot, key }: PlateKey): Promise<PaintedPlate> {
      const plate = { shot, file: `${plateName(shot)}.png`, key }
      const picture = await fetchFile(grokPlateFile(key))
      if (!picture) return { ...plate, painter: 'missing', why: 'not_painted' }
      const fitted = await orUnreadable(signal, () =>
        toPlate(deps.ffmpeg, picture, join(output, plate.file), { signal }),
      )
      return fitted ? { ...plate, painter: 'grok' } : { ...plate, painter: 'missing', why: 'unreadable' }
    }

    const total = asked.length
    // With no plates at all, 0 / 0 would not be a number, so the bar is shown as full.
    const reportDone = (done: number) =>
      context.reportProgress({ count: { unit: 'plates', done, total }, fill: total ? done / total : 1 })
    await context.recordSize({ unit: 'plates', count: total })
    await mkdir(output, { recursive: true })
    reportDone(0)
    const collected: PaintedPlate[] = []
    // `push` returns the new length, which is the number done so far. The plates are taken in
    // turn, so the count goes up by one and keeps the order asked for.
    for (const plate of asked) reportDone(collected.push(await collect(plate)))
    const report = await fetchFile(GROK_DONE_FILE)
    if (report) await writeWhole(join(output, GROK_REPORT_FILE), report)

    const gaps = collected.filter(({ painter }) => painter === 'missing')
    // Without gaps the plate list is not read again. If klein fails, the error leaves here and no
    // painters are recorded.
    const past = gaps.length > 0 ? await paintGaps(await kleinGaps(gaps, list, reference), deps, context) : 0
    // Makes new objects for the gaps, without `why`. The ones in `gaps` keep theirs, which
    // `gapNote` still needs below.
    const plates = collected.map(
      ({ why, ...plate }): PaintedPlate => (why ? { ...plate, painter: 'klein' } : plate),
    )
    await writePainters(output, { version: 1, request, plates })
    if (gaps.length > 0)
      await context.recordNote(`${gapNote(gaps, total)} ${kleinSentence(shotsOf(gaps), past)}`)
  }
}

function gapNote(gaps: readonly PaintedPlate[], total: number): string {
  if (gaps.length === total) return `Grok left no plates: all ${total} are gaps.`
  // Grouped by reason, in the order of `GAP_REASONS`, and a reason without shots adds nothing.
  // With shots 2 and 3 missing out of 3, the sentence ahead of these says that 1 of 3 was painted.
  const reasons = GAP_REASONS.flatMap(reason => {
    const shots = shotsOf(gaps.filter(({ why }) => why === reason))
    return shots.length === 0 ? [] : `${shotsPhrase(shots)} ${GAP_WORDS[reason][shots.length === 1 ? 0 : 1]}.`
  })
  return [`Grok painted ${total - gaps.length} of ${total} plates.`, ...reasons].join(' ')
}

function shotsOf(plates: readonly PaintedPlate[]): readonly number[] {
  return plates.map(({ shot }) => shot)
}
