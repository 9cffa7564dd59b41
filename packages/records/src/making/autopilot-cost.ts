import { isNotNegative, isRecord } from '../core/parsed.ts'
import { rounded } from '../core/rounding.ts'
import { t } from '../core/words.ts'
import type { CostTotal } from '../costs/cost-ok.ts'
import { COST_TOOL_NAMES, COST_TOOLS, type CostTool, isCostTool } from '../costs/cost-tools.ts'
import { costQuantity } from '../costs/cost-words.ts'

/** What a Maker said OK to for each Post that is made without asking. A tool left out was not paid for. */
export type AutopilotOk = Readonly<Partial<Record<CostTool, number>>> & {
  /** Whether the amounts hold the fixes too. */
  readonly withFixes?: true
}

/** What a Post costs now, with its fixes and without. */
export type CostNow = { readonly all: AutopilotOk; readonly making: AutopilotOk }

export function autopilotOkOf(
  totals: readonly Pick<CostTotal, 'tool' | 'need'>[],
  { withFixes = false }: { readonly withFixes?: boolean } = {},
): AutopilotOk {
  const amounts = COST_TOOLS.flatMap(tool => {
    const total = totals.findLast(one => one.tool === tool)
    return total ? [[tool, rounded(total.need)]] : []
  })
  return { ...Object.fromEntries(amounts), ...(withFixes && { withFixes }) }
}

/** Reads what a Maker said OK to. Anything in it that this app does not know makes the whole OK unreadable. */
export function readAutopilotOk(value: unknown): AutopilotOk | null {
  if (!isRecord(value)) return null
  const amounts: Partial<Record<CostTool, number>> = {}
  const { withFixes, ...others } = value
  if (Object.hasOwn(value, 'withFixes') && withFixes !== true) return null
  for (const [tool, stored] of Object.entries(others)) {
    if (!isCostTool(tool) || !isNotNegative(stored)) return null
    const amount = rounded(stored)
    // Too large to count with, an amount would cover every price.
    if (!isNotNegative(amount)) return null
    amounts[tool] = amount
  }
  return { ...amounts, ...(withFixes === true && { withFixes }) }
}

export function costToCompare(ok: AutopilotOk, now: CostNow): AutopilotOk {
  return ok.withFixes ? now.all : now.making
}

/** The tools that cost more now than the Maker said OK to. */
export function costRaised(ok: AutopilotOk, now: AutopilotOk): readonly CostTool[] {
  return COST_TOOLS.filter(tool => rounded(now[tool] ?? 0) > rounded(ok[tool] ?? 0))
}

/** Says what costs more now, and what waits for a new OK: Autopilot, or the evening pick-up. */
export function costRaisedText(ok: AutopilotOk, now: AutopilotOk, by?: 'evening'): string | null {
  const raised = costRaised(ok, now)
  if (raised.length === 0) return null
  const value = raised.map(tool => raisedWords(tool, ok[tool], now[tool])).join('; ')
  return by === 'evening'
    ? t(
        'A Post costs more than you said OK to: {value}. Nothing is picked up at 21:00 until you say OK to the new cost.',
        { value },
      )
    : t(
        'A Post costs more than you said OK to: {value}. Autopilot makes no more Posts until you say OK to the new cost.',
        { value },
      )
}

function raisedWords(tool: CostTool, before: number | undefined, now = 0): string {
  return t('{value} was {value2} a Post and is now {amountText}', {
    value: COST_TOOL_NAMES[tool],
    value2: before === undefined ? t('not paid for') : costQuantity(tool, before),
    amountText: costQuantity(tool, now),
  })
}
