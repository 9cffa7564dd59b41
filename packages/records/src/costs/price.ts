import { joinedWithAnd } from '../core/joined-words.ts'
import { isNotNegative } from '../core/parsed.ts'
import { oneOf, optional, type Read, readerOf } from '../core/shape.ts'
import { sumOf } from '../core/sums.ts'
import { COST_TOOLS, isCostTool } from './cost-tools.ts'
import { amountAtTool, isCostKind, sureness, totalKind } from './cost-words.ts'

/** What one thing costs. */
export const readPrice = readerOf({
  tool: isCostTool,
  amount: isNotNegative,
  kind: isCostKind,
  /** Paid only if a Check fails. */
  fixes: optional(oneOf([true])),
})
export type Price = Read<typeof readPrice>

/** A price in a sentence: "up to 37.5 Higgsfield credits and about 1,100 ElevenLabs credits". */
export function priceInWords(paid: readonly Price[]): string {
  return joinedWithAnd(
    COST_TOOLS.flatMap(tool => {
      const bought = paid.filter(price => price.tool === tool)
      if (bought.length === 0) return []
      const amount = amountAtTool(tool, sumOf(bought.map(price => price.amount)))
      return sureness(totalKind(bought.map(({ kind }) => kind)), amount)
    }),
  )
}
