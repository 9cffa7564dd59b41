import { sumOf } from '@vellora/records/core/sums.ts'
import type { StepContext } from '../../runner/run-types.ts'

/** A part of a Check step's work. Its weight is its share of the time. */
export type CheckPart = { readonly check: number; readonly what: string; readonly weight: number }

/** Returns a function that reports the start of a part, with the parts before it as done. */
export function checkProgress<Id extends string>(
  parts: Readonly<Record<Id, CheckPart>>,
  report: StepContext['reportProgress'],
): (id: Id) => void {
  const inOrder = Object.values<CheckPart>(parts)
  const weightOf = (some: readonly CheckPart[]) => sumOf(some.map(({ weight }) => weight))
  return id => {
    const part = parts[id]
    const fill = weightOf(inOrder.slice(0, inOrder.indexOf(part))) / weightOf(inOrder)
    report({ fill, note: `Check ${part.check} of 5: ${part.what}` })
  }
}
