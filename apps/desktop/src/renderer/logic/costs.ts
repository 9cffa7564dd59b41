/*
 * Writes what Posts cost, are allowed to cost and have cost, as short lines for people. Amounts
 * stay separate for each tool throughout, because credits of different tools and dollars can't be
 * added together. The shared cost helpers format the single amounts, and the functions here group,
 * choose and join them.
 */
import type { PostSpend } from '@vellora/records/checks/fixes/fix-cap.ts'
import { joinedWithAnd } from '@vellora/records/core/joined-words.ts'
import { rounded } from '@vellora/records/core/rounding.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { COST_TOOLS, type CostTool, type CreditCaps, isCapTool } from '@vellora/records/costs/cost-tools.ts'
import {
  amountAtTool,
  costFigure,
  costNumber,
  costQuantity,
  creditsWord,
  totalKind,
} from '@vellora/records/costs/cost-words.ts'
import { HEYGEN_USD_PER_SECOND } from '@vellora/records/costs/heygen-price.ts'
import { type PricedStep, paidStepsOf, STORYBOOK_ESTIMATE } from '@vellora/records/costs/paid-steps.ts'
import { SOME_TOOL, type SpentByTool, spentOn } from '@vellora/records/costs/spent-by-tool.ts'

export function approvedTotalsLine(steps: readonly PricedStep[], estimate = STORYBOOK_ESTIMATE): string {
  const totals = new Map<CostTool, number>()
  // Free steps are gone after this, so an empty map below means that nothing has to be paid.
  const paid = paidStepsOf(steps, estimate)
  // The map keeps insertion order, so tools are listed in the order of their first paid step. Two
  // steps of 3 and 5 on one tool become a single 8.
  for (const { tool, amount } of paid) totals.set(tool, (totals.get(tool) ?? 0) + amount)
  if (totals.size === 0) return t('Nothing to pay. Every tool is free.')
  const joined = joinedWithAnd(Array.from(totals, ([tool, amount]) => amountAtTool(tool, amount)))
  // One wording covers the whole line, chosen from the kinds of all paid steps together.
  return totalKind(paid.map(({ kind }) => kind)) === 'up_to'
    ? t('Up to {joined}. Everything else is free.', { joined })
    : t('About {joined}. Everything else is free.', { joined })
}

export function mostPerPostLine(spends: readonly PostSpend[]): string | null {
  if (spends.length === 0) return null
  const parts = spends.map(({ tool, make, fixes, most: amount }) => {
    // With several tools in the line each amount has to name its tool; a single one uses the
    // shorter quantity.
    const most = spends.length > 1 ? amountAtTool(tool, amount) : costQuantity(tool, amount)
    if (fixes === 0) return t('{most}, all of it to make it', { most })
    return t('{most}, {make} to make it and {fixes} for fixes', {
      most,
      make: costFigure(tool, make),
      fixes: costFigure(tool, fixes),
    })
  })
  return t('Most one Post can use: {parts}', { parts: parts.join('; ') })
}

/** What the share for fixes buys, one phrase for each tool that has one. */
export function fixBudgetWords(spends: readonly PostSpend[], estimate = STORYBOOK_ESTIMATE): string[] {
  return spends.filter(({ fixes }) => fixes > 0).map(spend => fixPhrase(spend, estimate.creditsPerPlate))
}

/** What was spent, each tool by itself: "4.5 of 80 Higgsfield credits", "14 ElevenLabs credits". */
export function spentLines(spent: SpentByTool, caps?: CreditCaps): readonly string[] {
  // Spending that isn't tied to a particular tool goes first and is written without a tool name.
  const ofSomeTool = spentOn(spent, SOME_TOOL)
  const lines = COST_TOOLS.flatMap(tool => {
    const used = spentOn(spent, tool)
    if (used === 0) return []
    // Without caps, or for a tool that can't have one, only the used amount is shown.
    if (!caps || !isCapTool(tool)) return amountAtTool(tool, used)
    return t('{used} of {cap}', { used: costFigure(tool, used), cap: amountAtTool(tool, caps[tool]) })
  })
  return ofSomeTool > 0 ? [`${costNumber(ofSomeTool)} ${creditsWord(ofSomeTool)}`, ...lines] : lines
}

/** How many whole things of one price an amount pays for. */
export function wholeBought(amount: number, price: number): number {
  // Rounding comes before the floor because 0.3 / 0.1 is 2.9999999999999996 in floating point,
  // which would floor to 2 instead of 3.
  return Math.floor(rounded(amount / price))
}

function fixPhrase({ tool, make, fixes }: PostSpend, creditsPerPicture: number): string {
  const amount = amountAtTool(tool, fixes)
  if (tool === 'elevenlabs') {
    // A share at least as large as the cost of making pays for everything again. With 10 to make,
    // 10 for fixes covers Voice and Music, while 4 covers single lines.
    return fixes >= make
      ? t('{amount} (the Voice and the Music made again)', { amount })
      : t('{amount} (lines said again, not the whole Voice)', { amount })
  }
  // HeyGen is counted in seconds of video, the remaining tools in pictures: 8 credits at 2 a
  // picture give 4 pictures.
  const count = wholeBought(fixes, tool === 'heygen' ? HEYGEN_USD_PER_SECOND : creditsPerPicture)
  // A share too small for one whole second or picture shows the bare amount rather than a count of
  // 0.
  if (count === 0) return amount
  return tool === 'heygen'
    ? tn(
        count,
        '{amount} ({count} second of video made again)',
        '{amount} ({count} seconds of video made again)',
        { amount },
      )
    : tn(count, '{amount} ({count} picture painted again)', '{amount} ({count} pictures painted again)', {
        amount,
      })
}
