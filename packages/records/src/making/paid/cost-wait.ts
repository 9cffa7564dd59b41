/*
 * Turns a paid step's need for more money into a wait that can be stored, reads such a wait back,
 * and words it as the receipt on which the Maker decides. Writer and reader share the same limits
 * for texts and amounts, so what the one cuts the other accepts. The stored reason is English; in
 * another language the receipt rebuilds it from the amounts. Sums are rounded before they are
 * compared, since fractions of a credit or dollar do not add up exactly.
 */
import { clamp } from '../../core/clamp.ts'
import { textStart } from '../../core/cut-text.ts'
import {
  checkedValue,
  isNumber,
  isRecord,
  isText,
  isTextUpTo,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { rounded } from '../../core/rounding.ts'
import { t, wordsLanguage } from '../../core/words.ts'
import { type CostLine, type CostShortfall, overCapNote } from '../../costs/cost-ok.ts'
import {
  COST_TOOL_NAMES,
  COST_TOOLS,
  isCapTool,
  isCostTool,
  isPaidInDollars,
} from '../../costs/cost-tools.ts'
import {
  costAmountText,
  costBalanceText,
  costFigure,
  costMoney,
  costNumber,
  costQuantity,
  creditsWord,
} from '../../costs/cost-words.ts'
import { stepName } from '../../recipes/step-name.ts'
import { type CostNeed, FAILED_BEFORE, MADE_AGAIN } from './cost-need.ts'
import { PAUSE_STEP_MAX } from './tool-pause.ts'

/**
 * The labels are kept in English and go through `t` only when a receipt is built, so they follow
 * the language in force at that moment.
 */
export const OVER_TOTAL_OK_LABEL = 'OK, carry on'
export const OVER_TOTAL_TOP_UP_LABEL = 'Top up first'
export const OVER_TOTAL_STOP_LABEL = 'Stop making'

/**
 * Bounds each amount of a wait, the new total included, which is why `costWaitOf` has to lower the
 * extra and not just cap it here.
 */
const AMOUNT_MAX = 1_000_000_000
const TEXTS = ['step', 'what', 'why'] as const
/**
 * `costWaitOf` cuts to these lengths and `readCostWait` refuses anything longer. Lowering one
 * would make waits that were stored with longer text unreadable.
 */
const TEXT_MAX = { step: PAUSE_STEP_MAX, what: 200, why: 500 } as const
const AMOUNTS = ['extra', 'spent', 'approved', 'newTotal'] as const

/** A Post's wait for its Maker's OK to an extra cost. */
export type CostWait = CostNeed & {
  /** What the Maker had at the tool when the wait began; null when the tool does not show it. */
  readonly balance: number | null
}

/** What the Maker sees before they say OK to the extra. */
export type OverTotalReceipt = {
  readonly title: string
  readonly sub: string
  readonly line: CostLine
  readonly newTotal: string
  /**
   * Null when the tool has no Credit cap or the caller gave none.
   */
  readonly cap: string | null
  /** Where the Post comes to cost more than its Credit cap: the OK is an OK to that, too. */
  readonly overCap: CostShortfall | null
  /**
   * True also when the balance is unknown, because a tool that does not show it must not block the
   * OK.
   */
  readonly canOk: boolean
  /**
   * Filled in exactly when `canOk` is false.
   */
  readonly shortfall: { readonly lead: string; readonly rest: string } | null
  readonly okLabel: string
  readonly stopLabel: string
}

/** The wait for what a step needs, cut to what its reader takes: a wait that is refused would be lost. */
export function costWaitOf(need: CostNeed, balance: number | null): CostWait {
  // A tool may ask for anything: the most that can be agreed to leaves room for the total.
  const extra = Math.min(need.extra, AMOUNT_MAX - need.approved)
  // The spread comes first so that the cut values below replace the raw ones. With 0.1 approved
  // and 5,000,000,000 asked, the extra becomes 999,999,999.9 and the new total 1,000,000,000.
  return {
    ...need,
    step: textStart(need.step, TEXT_MAX.step),
    what: textStart(need.what, TEXT_MAX.what),
    why: textStart(need.why, TEXT_MAX.why),
    extra,
    newTotal: rounded(need.approved + extra),
    balance: balance === null ? null : clamp(balance, 0, AMOUNT_MAX),
  }
}

/**
 * Names each problem it finds instead of stopping at the first; only a value that is no object is
 * refused at once.
 */
export function readCostWait(value: unknown): ReadResult<CostWait> {
  if (!isRecord(value)) return unreadable(t('The cost approval is not an object.'))
  const { tool, step, what, why, extra, spent, approved, newTotal, balance } = value
  // Checks only the type, so that the wait can be built below; the length limits are judged in the
  // list of problems.
  const areTexts = isText(step) && isText(what) && isText(why)
  const areAmounts = isAmount(extra) && isAmount(spent) && isAmount(approved) && isAmount(newTotal)
  // Null means that the tool does not show its balance; a missing field is refused.
  const isBalance = balance === null || isAmount(balance)
  const wait =
    isCostTool(tool) && areTexts && areAmounts && isBalance
      ? { tool, step, what, why, extra, spent, approved, newTotal, balance }
      : undefined
  // A check that passes leaves `false` in the list. The sum is compared only when its three
  // amounts are valid, so a bad amount is not reported a second time as a wrong total.
  return checkedValue(wait, [
    !isCostTool(tool) && t('The tool is not one of {known}.', { known: COST_TOOLS.join(', ') }),
    ...TEXTS.map(name => {
      const limit = TEXT_MAX[name]
      const text = value[name]
      const isShort = isTextUpTo(text, limit)
      return !isShort && t('The {name} is not text of 1 to {limit} characters.', { name, limit })
    }),
    ...AMOUNTS.map(name => !isAmount(value[name]) && t('The {name} is not an amount.', { name })),
    !isBalance && t('The balance is neither an amount nor null.'),
    extra === 0 && t('The extra to approve is nothing.'),
    isAmount(approved) &&
      isAmount(extra) &&
      isAmount(newTotal) &&
      rounded(approved + extra) !== rounded(newTotal) &&
      t('The new total is not the approved total and the extra together.'),
  ])
}

/** Why the step asks for more, from its amounts: the sentence that is stored is English. */
export function costWaitWhy({ tool, why, extra, spent, approved }: CostWait): string {
  // In English the stored sentence is used as it is, with whatever detail the step gave it.
  if (wordsLanguage() === 'en') return why
  const cost = costAmountText(tool, extra, 'exact')
  const toolName = COST_TOOL_NAMES[tool]
  const nothingYet = t("It would cost {cost}, and nothing is OK'd for {toolName} yet.", { cost, toolName })
  const ofTotal = t("It would cost {cost}, and {spent} of the {approved} you OK'd are spent already.", {
    cost,
    spent: costFigure(tool, spent),
    approved: costQuantity(tool, approved),
  })
  const said = approved === 0 ? nothingYet : ofTotal
  // The extra reasons are found again by their fixed English sentences. Rewording those constants
  // would keep waits stored with the old words from being recognised here.
  const reasons = [
    ...(why.includes(FAILED_BEFORE) ? [t(FAILED_BEFORE)] : []),
    ...(why.endsWith(MADE_AGAIN) ? [t(MADE_AGAIN)] : []),
  ]
  return [said, ...reasons].join(' ')
}

/**
 * Only words the wait and decides nothing for good: the cap comes from the caller, and the balance
 * is the one noted in the wait, so a newer balance has to be put into `wait` first.
 */
export function overTotalReceipt(wait: CostWait, creditCap?: number | null): OverTotalReceipt {
  const { tool, step, extra, newTotal, balance } = wait
  const toolName = COST_TOOL_NAMES[tool]
  // An exact match is enough: 0.2 covers an extra of 0.2, and 0.19 does not.
  const canOk = balance === null || rounded(balance) >= rounded(extra)
  // Both parts are needed: a number passed for a tool without a Credit cap, such as 10 for
  // ElevenLabs, is ignored.
  const hasCap = isCapTool(tool) && isNumber(creditCap)
  return {
    ...(isPaidInDollars(tool) ? moneyHeading(wait) : creditsHeading(wait)),
    line: {
      tool,
      toolName,
      step: stepName(step),
      job: costWaitWhy(wait),
      amount: costAmountText(tool, extra, 'exact'),
      balance: costBalanceText(tool, balance),
    },
    newTotal: t('{tool} up to {cost}', {
      tool: toolName,
      cost: costQuantity(tool, newTotal),
    }),
    cap: hasCap ? t('Credit cap {costFigure}', { costFigure: costFigure(tool, creditCap) }) : null,
    overCap:
      hasCap && rounded(newTotal) > creditCap
        ? overCapNote({ tool, need: rounded(newTotal), kind: 'up_to', cap: creditCap })
        : null,
    canOk,
    shortfall: canOk
      ? null
      : {
          lead: t('{tool} balance is too low.', { tool: toolName }),
          rest: t('The extra needs {extra} and you have {balance}. Top up on {tool}, then OK it.', {
            extra: costAmountText(tool, extra, 'exact'),
            balance: costFigure(tool, balance),
            tool: toolName,
          }),
        },
    okLabel: t(canOk ? OVER_TOTAL_OK_LABEL : OVER_TOTAL_TOP_UP_LABEL),
    stopLabel: t(OVER_TOTAL_STOP_LABEL),
  }
}

/** "0 of the 0" would say nothing. */
function usedSoFar({ tool, approved }: CostWait, words: string): string {
  // Tests the approved total, not the spending, so the sentence passed in is dropped even if
  // something was already spent.
  return approved === 0 ? t("Nothing is OK'd for {toolName} yet", { toolName: COST_TOOL_NAMES[tool] }) : words
}

function moneyHeading(wait: CostWait): Pick<OverTotalReceipt, 'title' | 'sub'> {
  const { extra, spent, approved } = wait
  const [costFigure, costFigure2] = [costMoney(spent), costMoney(approved)]
  return {
    title: t('OK {costFigure} more?', { costFigure: costMoney(extra) }),
    sub: usedSoFar(
      wait,
      t("It used {spent} of the {approved} you OK'd", { spent: costFigure, approved: costFigure2 }),
    ),
  }
}

function creditsHeading(wait: CostWait): Pick<OverTotalReceipt, 'title' | 'sub'> {
  const { extra, spent, approved } = wait
  // The unit is chosen for each amount by itself: the title follows the extra, the line below it
  // the approved total.
  return {
    title: t('OK {costNumber} more {unit}?', { costNumber: costNumber(extra), unit: creditsWord(extra) }),
    sub: usedSoFar(
      wait,
      t("It used {spent} of the {approved} {unit} you OK'd", {
        spent: costNumber(spent),
        approved: costNumber(approved),
        unit: creditsWord(approved),
      }),
    ),
  }
}

/** Whether a value is an amount of credits or money that something may cost. */
export function isAmount(value: unknown): value is number {
  // Zero and the maximum both pass, while NaN and Infinity fail the comparisons. An extra of zero
  // is therefore refused separately in `readCostWait`.
  return isNumber(value) && value >= 0 && value <= AMOUNT_MAX
}
