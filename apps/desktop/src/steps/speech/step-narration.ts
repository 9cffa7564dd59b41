import { readFile } from 'node:fs/promises'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { readNarration } from '@vellora/records/steps/tools/narration.ts'
import { withoutBom } from '../../files/json-file.ts'
import type { StepContext } from '../../runner/run-types.ts'
import { atStep, usable } from '../../runner/step-io.ts'

/** Reads what a voice step is to say, and records its length as the step's size. */
export async function narrationOf(
  step: Step,
  { inputs: [script = ''], recordSize }: StepContext,
): Promise<string> {
  const narration = usable(readNarration(withoutBom(await readFile(script, 'utf8'))), atStep(step.id))
  await recordSize({ unit: 'characters', count: [...narration].length })
  return narration
}
