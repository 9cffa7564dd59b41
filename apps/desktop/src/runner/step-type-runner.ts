import { ownValue } from '@vellora/records/core/own-value.ts'
import { sentence, sentences } from '@vellora/records/core/sentence.ts'
import type { Step, StepKind } from '@vellora/records/recipes/recipe.ts'
import { type StepTypeId, stepTypeOf, unknownStepTypeProblems } from '@vellora/records/steps/step-types.ts'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import type { StepExecutor } from './run-types.ts'
import { atStep } from './step-io.ts'

/** The runners of one step kind: one for each of its types in the catalogue. */
export type StepRunners<Kind extends StepKind> = Readonly<Record<StepTypeId<Kind>, StepExecutor>>

/** One runner for a whole step kind: it hands each step to the runner of its type, found by the type's id. */
export function byStepType(kind: StepKind, runners: Readonly<Record<string, StepExecutor>>): StepExecutor {
  return async (step, context) => {
    const type = stepTypeOf(step)
    const run = type?.kind === kind ? ownValue(runners, type.id) : undefined
    if (!run) throw noRunnerFor(kind, step)
    await run(step, context)
  }
}

export function noRunnerFor(kind: StepKind, step: Step): PermanentStepFailure {
  return new PermanentStepFailure(
    kind === 'tool'
      ? sentence('Step "{id}" calls {tool}, which this runner cannot call.', {
          id: step.id,
          tool: step.tool ?? 'no tool',
        })
      : sentences(atStep(step.id), ...unknownStepTypeProblems(step)),
  )
}
