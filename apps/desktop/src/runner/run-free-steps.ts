import {
  FREE_STEPS_REPORT,
  FREE_STEPS_STEP,
  freeStepsRemake,
  freeStepsWhy,
} from '@vellora/records/builds/free-steps.ts'
import { type MakingFailure, makingFailureOf } from '@vellora/records/making/making-failure.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { jsonFile } from '../files/json-file.ts'
import { inPostFolder } from './run-step.ts'
import type { RunGate, RunRecipeOptions } from './run-types.ts'

/** Looks at what is there before it is paid for more; gives the failure that stops the Post, if one does. */
export async function runFreeSteps(
  freeSteps: NonNullable<RunRecipeOptions['freeSteps']>,
  gate: RunGate,
  steps: readonly Step[],
): Promise<MakingFailure | undefined> {
  const report = await freeSteps(gate).catch(() => undefined)
  if (!report) return undefined
  await jsonFile(inPostFolder(gate.folder, FREE_STEPS_REPORT)).write(report)
  const why = gate.paid && !report.passed ? freeStepsWhy(report) : undefined
  if (why === undefined) return undefined
  const remake = steps.find(({ id }) => id === freeStepsRemake(report, steps, gate.position))
  const step = { id: gate.step.id, name: FREE_STEPS_STEP }
  return makingFailureOf({ kind: 'step_failed', step, why, ...(remake && { remake }) })
}
