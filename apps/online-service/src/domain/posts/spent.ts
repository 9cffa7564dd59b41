/** Applications from before each paid tool was counted by itself report and read what a Post cost as one sum. */
import { fieldsOf, isPositive } from '@vellora/records/core/parsed.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import { isSpentByTool, SOME_TOOL, type SpentByTool } from '@vellora/records/costs/spent-by-tool.ts'

export function readSpent(body: unknown): SpentByTool | undefined {
  const { spent, creditsSpent } = fieldsOf(body)
  if (isSpentByTool(spent)) return spent
  return isPositive(creditsSpent) ? { [SOME_TOOL]: creditsSpent } : undefined
}

/** Without the sum, they can't show the Post. */
export function withSum(spent: SpentByTool | undefined) {
  return { spent, creditsUsed: Math.round(sumOf(Object.values(spent ?? {}))) }
}
