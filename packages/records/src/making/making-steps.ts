import { isString } from '../core/parsed.ts'
import type { Step, StepKind } from '../recipes/recipe.ts'
import type { StepResult } from './step-results.ts'
import type { LearnedStepTimes } from './step-times.ts'

/** A Recipe's step as the list of a making shows it. */
export type PlanStep = {
  readonly id: string
  readonly name: string
  readonly kind: StepKind
  readonly tool?: string
  readonly action?: string
}

/** What the step list of a Post is drawn from, apart from the live progress. */
export type MakingSteps = {
  readonly steps: readonly PlanStep[]
  readonly saved: readonly {
    readonly id: string
    readonly state: StepResult['state']
    readonly activeMs: number | null
  }[]
  readonly learned: LearnedStepTimes
}

export function planStepOf({ id, name, kind, tool, settings: { action } }: Step): PlanStep {
  return { id, name, kind, ...(tool !== undefined && { tool }), ...(isString(action) && { action }) }
}
