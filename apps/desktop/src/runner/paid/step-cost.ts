import { capitalised } from '@vellora/records/core/capitalised.ts'
import { rounded } from '@vellora/records/core/rounding.ts'
import { asSentence, type Sentence, sentence } from '@vellora/records/core/sentence.ts'
import {
  type CapTool,
  COST_TOOL_NAMES,
  type CostTool,
  isCapTool,
  isCostTool,
  isPaidInDollars,
} from '@vellora/records/costs/cost-tools.ts'
import { costAmountText, costFigure, creditsWord } from '@vellora/records/costs/cost-words.ts'
import { type ApprovedTotals, judgeSpend } from '@vellora/records/making/paid/cost-approval.ts'
import { type CostNeed, FAILED_BEFORE, MADE_AGAIN } from '@vellora/records/making/paid/cost-need.ts'
import { isAmount } from '@vellora/records/making/paid/cost-wait.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { WordedError } from '../../base/worded-error.ts'

/** Amounts by the tools whose spending on one Post has a Credit cap. */
export type CapAmounts = Readonly<Partial<Record<CapTool, number>>>

/** Makes the failures by which a price stops its step. */
export type CostStops = {
  readonly capReached: (reason: string) => Error
  readonly approvalNeeded: (need: CostNeed) => Error
}

export type StepCostDeps = {
  readonly stepName: string
  readonly approved: ApprovedTotals
  readonly creditCaps?: CapAmounts | undefined
  /** How much of each cap is there for the fixes under way. */
  readonly fixes?: CapAmounts | undefined
  /** What the Post has spent on a tool, with the jobs recorded a moment ago. */
  readonly spent: (tool: CostTool) => number
  /** The Post is being made again, and what it spent before still counts. */
  readonly remade: boolean
  /** Something of the tool failed, and counts as paid. */
  readonly hasFailed?: ((tool: CostTool) => boolean) | undefined
  readonly stops: CostStops
}

/** Guards what a paid step spends: it calls `hold` before each order. */
export type CostHold = Pick<StepCostDeps, 'creditCaps' | 'fixes' | 'spent'> & {
  /** The total that the Maker agreed to; `undefined` for a tool that costs nothing here. */
  readonly approved: (tool: string) => number | undefined
  /** Checks a price and reserves nothing: throws what stops the step unless the price may be spent. */
  readonly hold: (asked: {
    readonly tool: string
    readonly price: number
    /** What would be bought: "the narration". */
    readonly what: string
    /** The same in a word: "narration". */
    readonly call: string
  }) => void
  /** The failure to throw for an OK to an extra amount. */
  readonly approvalFor: (asked: {
    readonly tool: string
    readonly what: string
    readonly extra: number
  }) => Error
}

/** Checks the prices of one step against the Credit caps and against what the Maker agreed to. */
export function stepCost(deps: StepCostDeps): CostHold {
  const { approved, creditCaps, fixes, spent, stops } = deps
  const approvedFor = (tool: CostTool) => approved[tool] ?? 0

  function needOf(tool: CostTool, what: string, extra: number): CostNeed {
    return {
      tool,
      step: deps.stepName,
      what,
      why: whyOf(tool, what, extra),
      extra,
      spent: spent(tool),
      approved: approvedFor(tool),
      newTotal: rounded(approvedFor(tool) + extra),
    }
  }

  function whyOf(tool: CostTool, what: string, amount: number): string {
    const total = approvedFor(tool)
    const unit = isPaidInDollars(tool) ? '' : ` ${creditsWord(Number.isFinite(total) ? total : spent(tool))}`
    const used = costFigure(tool, spent(tool))
    const spentOfTotal = Number.isFinite(total)
      ? `${used} of the ${costFigure(tool, total)}${unit} you OK'd are spent already`
      : `${used}${unit} are spent already`
    const already = total === 0 ? `nothing is OK'd for ${COST_TOOL_NAMES[tool]} yet` : spentOfTotal
    const why = `${capitalised(what)} would cost ${costAmountText(tool, amount, 'exact')}, and ${already}.`
    const reasons = [...(deps.hasFailed?.(tool) ? [FAILED_BEFORE] : []), ...(deps.remade ? [MADE_AGAIN] : [])]
    return [why, ...reasons].join(' ')
  }

  return {
    creditCaps,
    ...(fixes && { fixes }),
    spent,
    approved: tool => (isCostTool(tool) ? approvedFor(tool) : undefined),
    hold({ tool, price, what, call }) {
      if (!isCostTool(tool)) return
      const capped = isCapTool(tool) && { creditCap: creditCaps?.[tool], fixes: fixes?.[tool] }
      const judged = judgeSpend({
        tool,
        price,
        spent: spent(tool),
        approved: approvedFor(tool),
        call,
        ...capped,
      })
      if (judged.kind === 'cap_reached') throw stops.capReached(judged.reason)
      if (judged.kind !== 'needs_approval') return
      if (!isAmount(judged.newTotal)) throw new PermanentStepFailure(absurdPrice(tool, what, price))
      throw stops.approvalNeeded(needOf(tool, what, judged.extra))
    },
    approvalFor({ tool, what, extra }) {
      if (isCostTool(tool)) return stops.approvalNeeded(needOf(tool, what, extra))
      return new WordedError(
        sentence('Vellora cannot ask for an OK to pay {tool}: cost approval has no total for it.', { tool }),
      )
    },
  }
}

/** Nobody could say OK to it: the online service takes no such amount. */
function absurdPrice(tool: CostTool, item: string, amount: number): Sentence {
  const figure = costFigure(tool, amount)
  return sentence('{name} asks {price} for {item}, which cannot be right, so Vellora ordered nothing.', {
    name: COST_TOOL_NAMES[tool],
    price: isPaidInDollars(tool) ? figure : sentence('{amount} credits', { amount: figure }),
    item: asSentence(item),
  })
}
