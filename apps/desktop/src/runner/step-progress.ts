import { clamp } from '@vellora/records/core/clamp.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import type { StepProgress } from '@vellora/records/making/making-progress.ts'

export type ProgressReporter = (progress: StepProgress) => void

/** Splits a step's progress bar into weighted stages, one reporter for each. The bar never moves back. */
export function inParts<const Weights extends readonly number[]>(
  report: ProgressReporter,
  weights: Weights,
): { readonly [Stage in keyof Weights]: ProgressReporter }
export function inParts(report: ProgressReporter, weights: readonly number[]): readonly ProgressReporter[] {
  const total = sumOf(weights)
  let reached = 0
  return weights.map((weight, stage) => {
    const before = sumOf(weights.slice(0, stage))
    // A stage's time left is not the step's.
    return ({ etaMs: _, ...progress }) => {
      reached = Math.max(reached, (before + weight * shareOf(progress)) / total)
      report({ ...progress, fill: reached })
    }
  })
}

function shareOf({ fill, count }: StepProgress): number {
  return clamp(fill ?? (count?.total ? count.done / count.total : 0), 0, 1)
}
