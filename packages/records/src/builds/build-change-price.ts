import { rounded } from '../core/rounding.ts'
import { COST_TOOLS } from '../costs/cost-tools.ts'
import { type PaidStep, paidStepsOf } from '../costs/paid-steps.ts'
import type { PriceLine } from '../planning/build-terms.ts'
import type { Step } from '../recipes/recipe.ts'
import type { ChangeStart } from './build-change-start.ts'
import { isPaidStep } from './free-steps.ts'

/** What a change costs on each tool: never more than the Member agreed to for the Build. */
export function changePrice({
  steps,
  remade,
  priced,
  madeInFull,
}: Pick<ChangeStart, 'remade'> & {
  readonly steps: readonly Step[]
  /** What the Member agreed to. */
  readonly priced: readonly PriceLine[]
  /** Whether the paid steps were made already. */
  readonly madeInFull: boolean
}): readonly PriceLine[] {
  const again = steps.filter(step => remade.includes(step.id) && isPaidStep(step))
  const paid = madeInFull ? pricesOf(again) : undefined
  if (!paid) return [...priced]
  return COST_TOOLS.flatMap(tool => {
    const agreed = priced.find(line => line.tool === tool)
    const used = paid.filter(step => step.tool === tool)
    const total = rounded(used.reduce((sum, { amount }) => sum + amount, 0))
    return agreed && used.length > 0 ? [{ tool, amount: Math.min(agreed.amount, total) }] : []
  })
}

/** `undefined` when some step has no price. */
function pricesOf(steps: readonly Step[]): readonly PaidStep[] | undefined {
  try {
    return paidStepsOf(steps)
  } catch {
    return undefined
  }
}
