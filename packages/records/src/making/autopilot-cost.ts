import { isNotNegative, isRecord } from '../core/parsed.ts'
import { rounded } from '../core/rounding.ts'
import { t } from '../core/words.ts'
import type { CostTotal } from '../costs/cost-ok.ts'
import {
  COST_TOOL_NAMES,
  COST_TOOLS,
  type CostTool,
  type CreditCaps,
  isCapTool,
  isCostTool,
} from '../costs/cost-tools.ts'
import { costAmountText, costFigure, costQuantity } from '../costs/cost-words.ts'
import type { OverCap } from '../costs/credit-caps.ts'

/** What a Maker said OK to for each Post that is made without asking. A tool left out was not paid for. */
export type AutopilotOk = Readonly<Partial<Record<CostTool, number>>> & {
  /** Whether the amounts hold the fixes too. */
  readonly withFixes?: true
  /** The Credit caps that a Post needed more than, which the Maker saw. */
  readonly overCaps?: Partial<CreditCaps>
}

/** What a Post costs now, with its fixes and without. */
export type CostNow = {
  readonly all: AutopilotOk
  readonly making: AutopilotOk
  readonly overCaps: readonly OverCap[]
}

export function autopilotOkOf(
  totals: readonly Pick<CostTotal, 'tool' | 'need'>[],
  {
    withFixes = false,
    overCaps = [],
  }: { readonly withFixes?: boolean; readonly overCaps?: readonly OverCap[] } = {},
): AutopilotOk {
  const amounts = COST_TOOLS.flatMap(tool => {
    const total = totals.findLast(one => one.tool === tool)
    return total ? [[tool, rounded(total.need)]] : []
  })
  return {
    ...Object.fromEntries(amounts),
    ...(withFixes && { withFixes }),
    ...(overCaps.length > 0 && {
      overCaps: Object.fromEntries(overCaps.map(({ tool, cap }) => [tool, cap])),
    }),
  }
}

/** Reads what a Maker said OK to. Anything in it that this app does not know makes the whole OK unreadable. */
export function readAutopilotOk(value: unknown): AutopilotOk | undefined {
  if (!isRecord(value)) return undefined
  const amounts: Partial<Record<CostTool, number>> = {}
  const { withFixes, overCaps, ...others } = value
  if (Object.hasOwn(value, 'withFixes') && withFixes !== true) return undefined
  if (overCaps !== undefined && !areCaps(overCaps)) return undefined
  for (const [tool, stored] of Object.entries(others)) {
    if (!isCostTool(tool) || !isNotNegative(stored)) return undefined
    const amount = rounded(stored)
    // Too large to count with, an amount would cover every price.
    if (!isNotNegative(amount)) return undefined
    amounts[tool] = amount
  }
  return { ...amounts, ...(withFixes === true && { withFixes }), ...(areCaps(overCaps) && { overCaps }) }
}

export function costToCompare(ok: AutopilotOk, now: CostNow): AutopilotOk {
  return ok.withFixes ? now.all : now.making
}

/** The tools that cost more now than the Maker said OK to. */
export function costRaised(ok: AutopilotOk, now: AutopilotOk): readonly CostTool[] {
  return COST_TOOLS.filter(tool => rounded(now[tool] ?? 0) > rounded(ok[tool] ?? 0))
}

/** The tools on which a Post needs more than a cap that nobody said OK to pass, or that was lowered since. */
export function newlyOverCap({ overCaps: seen = {} }: AutopilotOk, { overCaps }: Pick<CostNow, 'overCaps'>) {
  return overCaps.filter(({ tool, cap }) => cap < (seen[tool] ?? Infinity))
}

export function overCapText(over: readonly OverCap[], by?: 'evening'): string | null {
  if (over.length === 0) return null
  const value = over
    .map(({ tool, need, kind, cap }) =>
      t('{name} needs {need}, and the cap is {cap}', {
        name: COST_TOOL_NAMES[tool],
        need: costAmountText(tool, need, kind),
        cap: costFigure(tool, cap),
      }),
    )
    .join('; ')
  return by === 'evening'
    ? t(
        'A Post needs more than its Credit cap: {costs}. Nothing is picked up at 21:00 until you say OK to it.',
        { costs: value },
      )
    : t(
        'A Post needs more than its Credit cap: {costs}. Autopilot makes no more Posts until you say OK to it.',
        { costs: value },
      )
}

/** Says what costs more now, and what waits for a new OK: Autopilot, or the evening pick-up. */
export function costRaisedText(ok: AutopilotOk, now: AutopilotOk, by?: 'evening'): string | null {
  const raised = costRaised(ok, now)
  if (raised.length === 0) return null
  const value = raised.map(tool => raisedWords(tool, ok[tool], now[tool])).join('; ')
  return by === 'evening'
    ? t(
        'A Post costs more than you said OK to: {costs}. Nothing is picked up at 21:00 until you say OK to the new cost.',
        { costs: value },
      )
    : t(
        'A Post costs more than you said OK to: {costs}. Autopilot makes no more Posts until you say OK to the new cost.',
        { costs: value },
      )
}

function areCaps(value: unknown): value is Partial<CreditCaps> {
  return (
    isRecord(value) && Object.entries(value).every(([tool, cap]) => isCapTool(tool) && isNotNegative(cap))
  )
}

function raisedWords(tool: CostTool, before: number | undefined, now = 0): string {
  return t('{tool} was {before} a Post and is now {now}', {
    tool: COST_TOOL_NAMES[tool],
    before: before === undefined ? t('not paid for') : costQuantity(tool, before),
    now: costQuantity(tool, now),
  })
}
