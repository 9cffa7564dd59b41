import { HEYGEN_BILLING_PAGE } from '../../accounts/heygen-key.ts'
import { rounded } from '../../core/rounding.ts'
import { t, tn } from '../../core/words.ts'
import {
  COST_TOOL_NAMES,
  type CostTool,
  type CreditCaps,
  isCapTool,
  isPaidInDollars,
} from '../../costs/cost-tools.ts'
import {
  type CostKind,
  connectFirstLabel,
  costAmountText,
  costBalanceText,
  costFigure,
  costMoney,
  costNumber,
  creditsWord,
} from '../../costs/cost-words.ts'
import { type PaidStep, type PricedStep, paidStepsOf, STORYBOOK_ESTIMATE } from '../../costs/paid-steps.ts'
import { stepName } from '../../recipes/step-name.ts'
import { translated } from '../failure-words.ts'
import { type ApprovedTotals, judgeSpend } from '../paid/cost-approval.ts'
import { type CostWait, OVER_TOTAL_TOP_UP_LABEL } from '../paid/cost-wait.ts'
import type { ToolPauseKind } from '../paid/tool-pause.ts'

/** What a step will be asked to make, as far as its input tells. */
export type PaidFacts = {
  readonly narrationCharacters?: number
  readonly plates?: number
  readonly heygenSeconds?: number
}

/** What a press would buy, and the words of the button. */
type PaidButton = {
  readonly step: string
  readonly tool: CostTool
  readonly toolName: string
  readonly job: string
  readonly amount: number
  readonly amountKind: CostKind
  /** Null when the tool does not tell it. */
  readonly balanceAmount: number | null
  readonly cost: string
  readonly balance: string
  readonly label: string
}

/** What stands in the way of a press, in short, and what to do about it. */
type Hindrance = {
  readonly why: 'not_connected' | 'balance'
  readonly lead: string
  readonly rest: string
}

/** What the button of a paid step offers. A press is the Maker's OK to the totals of a ready one. */
export type ManualPaidOffer =
  | { readonly kind: 'unpriced'; readonly message: string }
  | ({ readonly kind: 'blocked' } & PaidButton & Hindrance)
  | ({
      readonly kind: 'ready'
      readonly approved: ApprovedTotals
      /** Where it passes the Credit cap: the press is an OK to that, too. */
      readonly overCap?: Pick<Hindrance, 'lead' | 'rest'>
    } & PaidButton)

/** What a press is held against. */
type Purse = {
  readonly creditCaps: CreditCaps
  /** What the Post has spent. */
  readonly spent: ApprovedTotals
  /** Null when the tool does not tell it, or is not connected. */
  readonly balance: number | null
  readonly connected?: boolean
}

type Asked = Pick<PaidButton, 'step' | 'tool' | 'job' | 'amount' | 'amountKind' | 'label'> & {
  readonly stepName: string
  /** What the Maker agrees to spend on the tool in all. */
  readonly newTotal: number
  readonly texts: { readonly overCap: string; readonly tooLow: string }
}

const STEP_TEXTS = {
  overCap:
    "{step} would cost {cost}, and {spentOfCap} of this Pipeline's {toolName} credit cap are spent already.",
  tooLow: '{step} needs {needed} and you have {balance}. Top up on {toolName}, then press the button again.',
}

const EXTRA_TEXTS = {
  overCap:
    "{step} needs {cost} more, and {spentOfCap} of this Pipeline's {toolName} credit cap are spent already.",
  tooLow:
    '{step} needs {cost} more and you have {balance}. Top up on {toolName}, then press the button again.',
}

const DOING: ReadonlyMap<unknown, string> = new Map([
  ['text_to_speech', 'Make the voice'],
  ['compose_music', 'Compose the music'],
  ['plate', 'Paint the plate'],
])

/** What the button of a paid step offers, less what the step has paid already. */
export function manualPaid({
  step,
  facts = {},
  stepPaid = 0,
  ...purse
}: Purse & {
  readonly step: PricedStep
  readonly facts?: PaidFacts
  readonly stepPaid?: number
}): ManualPaidOffer {
  const { id, name } = step
  if (step.kind !== 'tool') return unpriced('{name} is not a step that is paid for.', name)
  if (step.tool === 'grok') {
    return unpriced(
      '{name} is painted by Grok overnight, so it cannot be made by hand. Let this Post go and switch the Pipeline to Approve first: then Vellora asks Grok and waits for the plates.',
      name,
    )
  }
  const priced = pricedAlone(step, facts)
  if (!priced) {
    return unpriced(
      '{name} is a paid step Vellora cannot put a price on yet, so it cannot be made by hand: a step that spends credits shows its cost first.',
      name,
    )
  }
  const { tool, job, kind } = priced
  const amount = Math.max(0, rounded(priced.amount - stepPaid))
  return offerOf(
    {
      step: id,
      stepName: stepName(name),
      tool,
      job,
      amount,
      amountKind: kind,
      label: `${doing(step, facts)} · ${costAmountText(tool, amount, kind)}`,
      newTotal: (purse.spent[tool] ?? 0) + amount,
      texts: STEP_TEXTS,
    },
    purse,
  )
}

/** What the button offers when a step that is being made needs more than its Maker said OK to. */
export function manualPaidMore({ wait, ...purse }: Purse & { readonly wait: CostWait }): ManualPaidOffer {
  const { step, tool, what, extra, newTotal } = wait
  const cost = costAmountText(tool, extra, 'exact')
  return offerOf(
    {
      step,
      stepName: stepName(step),
      tool,
      job: what,
      amount: extra,
      amountKind: 'exact',
      label: t('OK {what} · {cost}', { what: translated(what), cost }),
      newTotal,
      texts: EXTRA_TEXTS,
    },
    purse,
  )
}

/** Why a paid step that was made by hand stopped at its tool. */
export function manualPauseWhy(kind: ToolPauseKind, tool: CostTool, step: string): string {
  const name = COST_TOOL_NAMES[tool]
  if (tool === 'heygen') {
    return kind === 'credits'
      ? t(
          '{step} needs HeyGen, and its API balance is empty. Add to it at {page}, then press the button again: what is paid for already is collected, not paid for again.',
          { step, page: HEYGEN_BILLING_PAGE.replace('https://', '') },
        )
      : t(
          '{step} needs HeyGen, which has no HeyGen key it accepts. Add your HeyGen key on Connections, then press the button again.',
          { step },
        )
  }
  return kind === 'credits'
    ? t(
        '{name} is out of credits at {step}. Top it up, then press the button again: what is paid for already is collected, not paid for again.',
        { name, step },
      )
    : t(
        '{step} needs {name}, which is not signed in. Sign in to {name} on Connections, then press the button again.',
        { step, name },
      )
}

function unpriced(why: string, name: string): ManualPaidOffer {
  return { kind: 'unpriced', message: t(why, { name: stepName(name) }) }
}

/** The step's own line of a receipt, whatever the Credit caps; `undefined` for a step without a price. */
function pricedAlone(step: PricedStep, facts: PaidFacts): PaidStep | undefined {
  const { narrationCharacters, plates, heygenSeconds } = facts
  const estimate = {
    ...STORYBOOK_ESTIMATE,
    ...(narrationCharacters !== undefined && { narrationCharacters }),
    ...(plates !== undefined && { plates, platesPlanned: true as const }),
    ...(heygenSeconds !== undefined && { heygenSeconds }),
  }
  try {
    return paidStepsOf([step], estimate)[0]
  } catch {
    return undefined
  }
}

function doing({ tool, settings }: PricedStep, { plates = STORYBOOK_ESTIMATE.plates }: PaidFacts): string {
  if (tool === 'heygen') return t('Make the video')
  const known = DOING.get(settings.action)
  if (known !== undefined) return t(known)
  return t('Paint {plates}', {
    plates: tn(plates, '{costNumber} plate', '{costNumber} plates', { costNumber: costNumber(plates) }),
  })
}

function offerOf({ stepName, newTotal, texts, ...asked }: Asked, purse: Purse): ManualPaidOffer {
  const { tool, amount, amountKind } = asked
  const { balance, connected = true } = purse
  const toolName = COST_TOOL_NAMES[tool]
  const button: PaidButton = {
    ...asked,
    toolName,
    balanceAmount: balance,
    cost: costAmountText(tool, amount, amountKind),
    balance: balanceLine(tool, balance),
  }
  const values = {
    step: stepName,
    toolName,
    cost: button.cost,
    needed: costAmountText(tool, amount, 'exact'),
  }
  if (!connected) {
    return {
      kind: 'blocked',
      ...button,
      label: connectFirstLabel(tool),
      why: 'not_connected',
      lead: t('{toolName} is not connected.', { toolName }),
      rest: t('Connect it on Connections, then press the button.'),
    }
  }
  if (balance !== null && rounded(balance) < rounded(amount)) {
    return {
      kind: 'blocked',
      ...button,
      label: t(OVER_TOTAL_TOP_UP_LABEL),
      why: 'balance',
      lead: t('{toolName} balance is too low.', { toolName }),
      rest: t(texts.tooLow, { ...values, balance: costFigure(tool, balance) }),
    }
  }
  const overCap = passesCap(tool, amount, purse) && {
    lead: t(texts.overCap, { ...values, spentOfCap: spentOfCap(tool, purse) }),
    rest: t('Your press lets this Post pass the cap.'),
  }
  return {
    kind: 'ready',
    ...button,
    approved: { [tool]: rounded(newTotal) },
    ...(overCap && { overCap }),
  }
}

function passesCap(tool: CostTool, price: number, { creditCaps, spent }: Purse): boolean {
  if (!isCapTool(tool)) return false
  const asked = { tool, price, spent: spent[tool] ?? 0, approved: Infinity, creditCap: creditCaps[tool] }
  return judgeSpend(asked).kind === 'cap_reached'
}

function spentOfCap(tool: CostTool, { creditCaps, spent }: Purse): string {
  const before = spent[tool] ?? 0
  const cap = isCapTool(tool) ? creditCaps[tool] : 0
  if (isPaidInDollars(tool)) {
    return t('{before} of the {cap}', {
      before: costMoney(before),
      cap: costMoney(cap),
    })
  }
  return t('{before} of the {cap} {unit}', {
    before: costNumber(before),
    cap: costNumber(cap),
    unit: creditsWord(cap),
  })
}

function balanceLine(tool: CostTool, balance: number | null): string {
  const words = costBalanceText(tool, balance)
  if (balance === null) return words
  const line = `${COST_TOOL_NAMES[tool]} ${words}`
  return isPaidInDollars(tool) ? line : `${line} ${creditsWord(balance)}`
}
