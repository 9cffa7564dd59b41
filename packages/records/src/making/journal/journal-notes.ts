import type { Fix } from '../../checks/fixes/check-fixes.ts'
import { ownValue } from '../../core/own-value.ts'
import type { StepJournal } from './step-journal.ts'

/** What an AI step is told when it is made again: the last Redo's note and those of the rounds after it. */
export function noteForStep({ fixes = [] }: StepJournal, step: string): string | undefined {
  if (noteOf(fixes.at(-1), step) === undefined) return undefined
  const lastRedo = fixes.findLastIndex(({ redo }) => redo !== undefined)
  const notes = fixes.slice(Math.max(0, lastRedo)).map(fix => noteOf(fix, step))
  return notes.filter(note => note !== undefined).join('\n\n')
}

/** The plates that a step paints again instead of being made again whole. */
export function repaintForStep({ fixes = [] }: StepJournal, step: string): readonly string[] | undefined {
  const { from, repaint, problems } = fixes.at(-1) ?? {}
  if (!repaint || !problems) return undefined
  const named = problems.filter(problem => problem.step === step).flatMap(problem => problem.repaint ?? [])
  const plates = [...new Set(named)].filter(plate => repaint.includes(plate))
  if (plates.length > 0) return plates
  // A Redo names its plates without a problem.
  return step === from && !problems.some(problem => problem.repaint) ? repaint : undefined
}

function noteOf(fix: Fix | undefined, step: string): string | undefined {
  return ownValue(fix?.notes, step)
}
