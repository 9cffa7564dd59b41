import { ownValue } from '../core/own-value.ts'
import { isNotNegative, isRecord, isText } from '../core/parsed.ts'
import { rounded } from '../core/rounding.ts'

/** Amounts by the name of the tool that they were paid to, each in that tool's unit. */
export type SpentByTool = Readonly<Record<string, number>>

/** In a tool's place, for what was paid when all tools' amounts were one sum. */
export const SOME_TOOL = 'credits'

export function isSpentByTool(value: unknown): value is SpentByTool {
  return (
    isRecord(value) && Object.entries(value).every(([tool, amount]) => isText(tool) && isNotNegative(amount))
  )
}

export function spentOn(spent: SpentByTool | undefined, tool: string): number {
  return ownValue(spent, tool) ?? 0
}

export function addSpent(spent: SpentByTool | undefined, tool: string, amount: number): SpentByTool {
  const sum = rounded(spentOn(spent, tool) + amount)
  // An infinite sum would be written as null, and the journal could never be read again.
  return { ...spent, [tool]: Math.min(sum, Number.MAX_VALUE) }
}
