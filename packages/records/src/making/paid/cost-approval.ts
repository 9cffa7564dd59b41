import { isNumber } from '../../core/parsed.ts'
import { rounded } from '../../core/rounding.ts'
import { t } from '../../core/words.ts'
import {
  COST_TOOL_NAMES,
  COST_TOOLS,
  type CostTool,
  type CreditCaps,
  isCapTool,
  isCostTool,
  NO_CREDIT_CAPS,
} from '../../costs/cost-tools.ts'
import { costAmountText, costFigure } from '../../costs/cost-words.ts'
import { toolsOverCap } from '../../costs/credit-caps.ts'
import type { PaidStep, PricedStep } from '../../costs/paid-steps.ts'
import { type SpentByTool, spentOn } from '../../costs/spent-by-tool.ts'
import { type AutopilotOk, newlyOverCap } from '../autopilot-cost.ts'
import { translated } from '../failure-words.ts'
import type { StepJournal } from '../journal/step-journal.ts'
import type { CostNeed } from './cost-need.ts'

/** What the Maker agreed to spend on a Post, by tool. */
export type ApprovedTotals = Readonly<Partial<Record<CostTool, number>>>

/** A paid call before it is made, and what it is held against. */
export type PaidCall = {
  readonly tool: CostTool
  readonly price: number
  /** What the Post has spent on the tool. */
  readonly spent: number
  readonly approved?: number
  readonly creditCap?: number
  /** What is bought, in a word: "plate". */
  readonly call?: string
  /** How much of the Credit cap is there for fixes only. */
  readonly fixes?: number
}

export type SpendJudgement =
  | { readonly kind: 'go' }
  | { readonly kind: 'cap_reached'; readonly reason: string }
  | { readonly kind: 'needs_approval'; readonly extra: number; readonly newTotal: number }

export type StepToConnect = {
  readonly tool: CostTool
  readonly step: { readonly id: string; readonly name: string }
}

/** What a Post has spent on a tool, on work that was thrown away too. */
export function spentOnTool({ steps, spentBefore }: StepJournal, tool: CostTool): number {
  const jobs = Object.values(steps).flatMap(entry => entry.jobs ?? [])
  const paid = jobs.filter(job => job.tool === tool)
  return rounded(paid.reduce((sum, { credits }) => sum + credits, spentOn(spentBefore, tool)))
}

export function creditCapReached({
  tool = 'higgsfield',
  spent,
  cap,
  price,
  call = 'call',
  fixes = 0,
}: Pick<PaidCall, 'spent' | 'price' | 'call' | 'fixes'> & {
  readonly tool?: CostTool
  readonly cap: number
}): string {
  const values = {
    tool: COST_TOOL_NAMES[tool],
    spent: costFigure(tool, spent),
    call,
    cost: costFigure(tool, price),
  }
  if (!(fixes > 0)) {
    return t(
      '{tool} credit cap reached ({spent} of {cap}): the next {call} costs {cost}, which would pass it.',
      { ...values, cap: costFigure(tool, cap) },
    )
  }
  return t(
    '{tool} credit cap reached ({spent} of {cap} and {fixes} for fixes): the next {call} costs {cost}, which would pass it.',
    { ...values, cap: costFigure(tool, rounded(cap - fixes)), fixes: costFigure(tool, fixes) },
  )
}

/** Whether a paid call may be made. What it would pass first, its Credit cap or the approved total, stops it. */
export function judgeSpend(asked: PaidCall): SpendJudgement {
  const { tool, price, spent, approved = 0, creditCap: cap } = asked
  const after = rounded(spent + price)
  if (isCapTool(tool) && isNumber(cap) && after > rounded(cap)) {
    return { kind: 'cap_reached', reason: creditCapReached({ ...asked, cap }) }
  }
  const extra = rounded(price)
  // Nobody can say OK to nothing, so what costs nothing goes on.
  if (after <= rounded(approved) || extra <= 0) return { kind: 'go' }
  return { kind: 'needs_approval', extra, newTotal: rounded(approved + price) }
}

/** The totals of a receipt. The Maker agreed to nothing for a tool that is not connected. */
export function approvedTotals(
  paid: readonly Pick<PaidStep, 'tool' | 'amount'>[],
  notConnected: readonly CostTool[] = [],
): ApprovedTotals {
  return totalsOf(tool => {
    const lines = paid.filter(line => line.tool === tool)
    if (lines.length === 0 || notConnected.includes(tool)) return undefined
    return lines.reduce((sum, { amount }) => sum + amount, 0)
  })
}

export function raisedTotals(totals: ApprovedTotals, extras: ApprovedTotals): ApprovedTotals {
  return totalsOf(tool => {
    const [total, extra] = [totals[tool], extras[tool]]
    return total === undefined && extra === undefined ? undefined : (total ?? 0) + (extra ?? 0)
  })
}

/** The higher amount for each tool. */
export function highestTotals(one: ApprovedTotals, other: ApprovedTotals): ApprovedTotals {
  return totalsOf(tool => {
    const amounts = [one[tool], other[tool]].filter(isNumber)
    return amounts.length === 0 ? undefined : Math.max(...amounts)
  })
}

/**
 * What one making of a Post may spend: its receipt, and the extras that the Maker said OK to later. Where the totals
 * that were agreed to at the pick-up are known, a Recipe or a limit that was changed since raises none of them.
 */
export function approvedForMaking({
  paid,
  notConnected = [],
  agreed,
  creditCaps = NO_CREDIT_CAPS,
  spent,
  extras = {},
  personsWork,
}: {
  readonly paid: readonly Pick<PaidStep, 'tool' | 'amount' | 'kind' | 'fixes'>[]
  readonly notConnected?: readonly CostTool[]
  readonly agreed?: AutopilotOk | undefined
  /** Nobody is known to have said OK to more than these, but for the caps that were seen with what is `agreed`. */
  readonly creditCaps?: CreditCaps
  /** What was paid for the Post before. */
  readonly spent?: SpentByTool
  readonly extras?: ApprovedTotals
  /** A fix that a Member pressed, or a Redo that its Maker said OK to, and what the Post had cost by then. */
  readonly personsWork?: { readonly spentBefore: SpentByTool } | undefined
}): ApprovedTotals {
  const overCaps = toolsOverCap(paid, creditCaps, spent)
  const neverOkd = agreed ? newlyOverCap(agreed, { overCaps }) : overCaps
  const priced = approvedTotals(paid, [...notConnected, ...neverOkd.map(({ tool }) => tool)])
  const totals = raisedTotals(agreed ? cappedAt(agreed, priced) : priced, extras)
  return personsWork
    ? totalsForPersonsWork(totals, raisedTotals(priced, extras), personsWork.spentBefore)
    : totals
}

/** A person who asks for work again has said OK to another voice, at the price that they were shown. */
function totalsForPersonsWork(
  totals: ApprovedTotals,
  { elevenlabs = 0 }: ApprovedTotals,
  spentBefore: SpentByTool,
): ApprovedTotals {
  if (totals.elevenlabs === undefined) return totals
  return { ...totals, elevenlabs: rounded(elevenlabs + spentOn(spentBefore, 'elevenlabs')) }
}

/** The steps that cannot run before their tool is connected, in Recipe order. */
export function stepsToConnectFirst(
  steps: readonly Pick<PricedStep, 'id' | 'name' | 'kind' | 'tool'>[],
  notConnected: readonly CostTool[],
  finished: readonly string[] = [],
): readonly StepToConnect[] {
  return steps.flatMap(({ id, name, kind, tool }) => {
    const isMissing = kind === 'tool' && isCostTool(tool) && notConnected.includes(tool)
    return isMissing && !finished.includes(id) ? [{ tool, step: { id, name } }] : []
  })
}

export function costNeedLine({ tool, what, extra }: Pick<CostNeed, 'tool' | 'what' | 'extra'>): string {
  return `${what} · ${costAmountText(tool, extra, 'exact')}`
}

/** A stored `costNeedLine`, which is English, in the language in force. */
export function costNeedWords(line: string): string {
  const [, what, amount = ''] = /^(.+) · (.+)$/.exec(line) ?? []
  if (what === undefined) return translated(line)
  return `${translated(what)} · ${amount.replace(/credits?$/, unit => t(unit))}`
}

function cappedAt(agreed: ApprovedTotals, totals: ApprovedTotals): ApprovedTotals {
  return totalsOf(tool => {
    const total = totals[tool]
    return total === undefined ? undefined : Math.min(total, agreed[tool] ?? 0)
  })
}

function totalsOf(totalOf: (tool: CostTool) => number | undefined): ApprovedTotals {
  const totals = COST_TOOLS.flatMap(tool => {
    const total = totalOf(tool)
    return total === undefined ? [] : [[tool, rounded(total)]]
  })
  return Object.fromEntries(totals)
}
