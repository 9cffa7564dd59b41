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

/** Checks what is there before more is paid for. Returns the failure that stops the Post, if there is one. */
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
