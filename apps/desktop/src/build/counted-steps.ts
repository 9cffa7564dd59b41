import type { LimitNotice } from '@vellora/records/making/ai/ai-use.ts'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import type { StepExecutor } from '../runner/run-types.ts'
import { AiUsageWait } from '../runner/step-failures.ts'
import type { WorkingTime } from './working-time.ts'

export class BuildTimeUp extends PermanentStepFailure {
  constructor() {
    super("The Build's time ran out.")
  }
}

export class BuildAiStepsUsed extends PermanentStepFailure {
  constructor(most: number) {
    super(`The Build has taken its ${most} AI steps.`)
  }
}

/** One count that all AI steps of a run share. */
export type AiBudget = {
  readonly time: WorkingTime
  readonly most: number
  used: number
  /** The last word on the Member's AI plan. */
  plan?: LimitNotice
  /** What a step fails with that may not begin. */
  readonly TimeUp: new () => Error
  readonly StepsUsed: new (most: number) => Error
}

/** Holds an AI step runner to a budget. Every run of a step counts, except one that met the usage limit. */
export function countedAiRunner(ai: StepExecutor, budget: AiBudget): StepExecutor {
  const { time } = budget
  return async (step, context) => {
    if (time.haltIfTimeIsUp()) throw new budget.TimeUp()
    if (budget.used >= budget.most) {
      time.endFor('ai_steps')
      throw new budget.StepsUsed(budget.most)
    }
    budget.used++
    try {
      await ai(step, {
        ...context,
        signal: AbortSignal.any([context.signal, time.halted]),
        recordAiUse(use, measuredMs) {
          budget.plan = use.limit ?? budget.plan
          return context.recordAiUse(use, measuredMs)
        },
      })
    } catch (error) {
      if (error instanceof AiUsageWait) budget.used--
      throw error
    }
  }
}
