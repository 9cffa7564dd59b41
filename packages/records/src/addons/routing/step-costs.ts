import { toHundredths } from '../../core/rounding.ts'
import { t, tn } from '../../core/words.ts'
import { COST_TOOL_NAMES, type CostTool, isPaidInDollars } from '../../costs/cost-tools.ts'
import { costMoney } from '../../costs/cost-words.ts'
import { type CostEstimate, type PaidStep, paidStepsOf, STORYBOOK_ESTIMATE } from '../../costs/paid-steps.ts'
import type { ExampleId } from '../../recipes/examples.ts'
import { RECIPE_SLOTS } from './recipe-slots.ts'
import { ownStep } from './recipe-tools.ts'
import type { StepTool } from './step-tools.ts'

type CostingTool = Pick<StepTool, 'stepId' | 'tool' | 'cost'>

const ELEVENLABS_USD_PER_1000_CHARACTERS = 0.165

/** What a step's tool costs for each Post; the tool's own price word where that is not known. */
export function stepCostWords(
  example: ExampleId,
  tool: CostingTool,
  priceWord: string,
  estimate: CostEstimate = STORYBOOK_ESTIMATE,
): string {
  if (tool.cost === 'free') return t('Free')
  if (tool.cost === 'on_plan') return t('On your plan')
  const paid = ownPaidStep(example, tool, estimate)
  return paid ? t('about {costPart}', { costPart: costPart(paid) }) : priceWord
}

/** The amount alone, of a step that its slot's own paid tool makes. */
export function stepSpendAmount(
  example: ExampleId,
  tool: CostingTool,
  estimate: CostEstimate = STORYBOOK_ESTIMATE,
): string | undefined {
  const paid = tool.cost === 'paid' ? ownPaidStep(example, tool, estimate) : undefined
  return paid && costAmount(paid.tool, paid.amount)
}

function ownPaidStep(example: ExampleId, tool: CostingTool, estimate: CostEstimate): PaidStep | undefined {
  const slot = RECIPE_SLOTS[example].find(({ stepId }) => stepId === tool.stepId)
  return slot?.own === tool.tool ? paidStepsOf([ownStep(slot)], estimate)[0] : undefined
}

function costPart({ tool, amount }: PaidStep): string {
  const values = { costAmount: costAmount(tool, amount), tool: COST_TOOL_NAMES[tool] }
  return isPaidInDollars(tool)
    ? t('{costAmount} a Post on your {tool} balance', values)
    : t('{costAmount} a Post on your {tool} plan', values)
}

/** ElevenLabs counts characters, which say little to a Member; its price says more. */
function costAmount(tool: CostTool, amount: number): string {
  if (isPaidInDollars(tool)) return costMoney(amount)
  if (tool === 'elevenlabs') {
    return costMoney(toHundredths((amount / 1000) * ELEVENLABS_USD_PER_1000_CHARACTERS))
  }
  const count = Math.round(amount * 10) / 10
  return tn(count, '{count} credit', '{count} credits')
}
