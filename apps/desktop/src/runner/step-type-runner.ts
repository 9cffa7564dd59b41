import { ownValue } from '@vellora/records/core/own-value.ts'
import type { Step, StepKind } from '@vellora/records/recipes/recipe.ts'
import { stepTypeOf, unknownStepTypeProblems } from '@vellora/records/recipes/steps/step-types.ts'
import type { StepExecutor } from './run-types.ts'
import { PermanentStepFailure } from './step-failures.ts'

/** The runners of one step kind, by the id of the step type. */
export type StepRunners = Readonly<Record<string, StepExecutor>>

/** One runner for a whole step kind: it hands each step to the runner of its type. */
export function byStepType(kind: StepKind, runners: StepRunners): StepExecutor {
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
      ? `Step "${step.id}" calls ${step.tool ?? 'no tool'}, which this runner cannot call.`
      : `Step "${step.id}": ${unknownStepTypeProblems(step).join(' ')}`,
  )
}
