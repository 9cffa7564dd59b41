/*
 * Builds the function that has klein paint plates over again after a fix names them. It reads the
 * list of who painted each plate, keeps the plates that are both named and painted, turns them
 * into gaps with a new seed, prompt and key, and hands those to the same painting code that fills
 * ordinary gaps. The list is written back only after painting has succeeded, so a failed run
 * leaves it as it was.
 */
import { repaintPrompt } from '@vellora/records/checks/fixes/fix-notes.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { grokPlateKey } from '@vellora/records/steps/tools/grok-plates.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import type { StepContext } from '../../../runner/run-types.ts'
import { readPainters, writePainters } from '../plates-folder.ts'
import { type KleinDeps, type KleinGap, kleinGaps, paintGaps } from './klein-gaps.ts'
import { kleinRepaintedSentence } from './klein-words.ts'

export type Repaint = (
  step: Step,
  names: readonly string[],
  context: StepContext,
  reference: string,
) => Promise<void>

/**
 * The distance between one seed and the next for the same plate: a first repaint uses the gap's
 * seed + 7919, a second + 15838.
 */
const REPAINT_SEED_STEP = 7919

/** Has klein paint the named plates again with new seeds, never past the day's free allowance. */
export function kleinRepaint(deps: KleinDeps): Repaint {
  return async (step, names, context, reference) => {
    const {
      inputs: [list = ''],
      output,
    } = context
    const read = await readPainters(output)
    if (!read?.ok) {
      throw new PermanentStepFailure(
        "The list of who painted each plate is not in the Plates step's folder, so no plate is painted again. Make the Plates step again.",
      )
    }
    const painters = read.value
    const named = painters.plates.filter(
      ({ file, painter }) => painter !== 'missing' && namesFile(names, file),
    )
    if (named.length === 0) {
      return context.recordNote(
        'No plate was painted again: none of the plates the fix named was painted by klein or Grok.',
      )
    }
    await context.recordSize({ unit: 'plates', count: named.length })
    const gaps = (await kleinGaps(named, list, reference)).map(gap => reseeded(gap, step, context))
    // `pastLimit: false` comes after the spread, so it wins over whatever the caller's deps allow.
    await paintGaps(gaps, { ...deps, pastLimit: false }, context)
    if (named.some(({ painter }) => painter === 'grok')) {
      // `named` holds the very objects of `painters.plates`, so `includes` can match by identity.
      // A plate that was Grok's is klein's from here on.
      const plates = painters.plates.map(plate =>
        named.includes(plate) ? { ...plate, painter: 'klein' as const } : plate,
      )
      await writePainters(output, { ...painters, plates })
    }
    await context.recordNote(kleinRepaintedSentence(gaps.map(({ shot }) => shot)))
  }
}

/** Each fix that names a plate moves its seed on, so that it is never painted the same way twice. */
function reseeded(gap: KleinGap, step: Step, { fixes }: StepContext): KleinGap {
  const times = fixes.filter(({ from, repaint = [] }) => from === step.id && namesFile(repaint, gap.file))
  const seed = gap.seed + REPAINT_SEED_STEP * Math.max(1, times.length)
  const prompt = repaintPrompt(gap.prompt, gap.file.replace(/\.png$/, ''), fixes)
  // The key is made from the new seed and prompt; the spread alone would keep the old painting's
  // key.
  return { ...gap, seed, prompt, key: grokPlateKey(seed, prompt) }
}

/**
 * Names carry no extension and must match whole: `a1` fits `a1.png` but not `a10.png`.
 */
function namesFile(names: readonly string[], file: string): boolean {
  return names.some(name => `${name}.png` === file)
}
