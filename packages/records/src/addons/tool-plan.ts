import type { ToolAccount } from '../accounts/tool-accounts.ts'
import { isRecord } from '../core/parsed.ts'
import { ADDON_STEPS, type AddonStep } from './addon-entry.ts'

/** A Member's plan with an outside tool; nothing is known of it where this is missing. */
export type ToolPlan = 'free' | 'paid'

/** Whether a plan lets its tool do a kind of step. */
export type PlanAllowance = 'yes' | 'needs_paid_plan' | 'unknown' | 'not_offered'

type PlanRule = {
  readonly does: readonly AddonStep[]
  readonly onFreePlan: readonly AddonStep[]
  readonly onAnyPlan: readonly AddonStep[]
}

/** The tools whose plans differ in what they allow. */
const PLAN_RULES: ReadonlyMap<string, PlanRule> = new Map<ToolAccount, PlanRule>([
  [
    'runway',
    {
      does: ['video_clips', 'pictures', 'voice', 'music_and_sound', 'editing'],
      onFreePlan: ['pictures'],
      onAnyPlan: [],
    },
  ],
  ['heygen', { does: ['video_clips', 'voice'], onFreePlan: ['voice'], onAnyPlan: ['voice'] }],
  ['canva', { does: ['pictures'], onFreePlan: ['pictures'], onAnyPlan: [] }],
])

const FREE_WORD = /\bfree\b/i
const PAID_WORDS =
  /\b(?:standard|pro|max|unlimited|enterprise|teams?|creator|business|paid|premium|education|nonprofits?)\b/i
const PLAN_KEY =
  /^(?:plan|tier|subscription|licen[cs]e|plan_?(?:name|type|tier)|subscription_?(?:plan|tier)|account_?type)$/i

/** How deep in an answer a plan is looked for. */
const KEY_LEVELS = 4

/** What a tool's plan says of every kind of step; `undefined` for a tool whose plans are all alike. */
export function stepsAllowedBy(
  tool: string,
  plan: string | undefined,
): ReadonlyMap<AddonStep, PlanAllowance> | undefined {
  const rule = PLAN_RULES.get(tool)
  return rule && new Map(ADDON_STEPS.map(step => [step, allowance(rule, plan, step)]))
}

export function planAllows(tool: string, plan: string | undefined, step: AddonStep): boolean {
  const allowed = stepsAllowedBy(tool, plan)
  return !allowed || allowed.get(step) === 'yes'
}

export function stepsNeedingPaidPlan(tool: string, plan: string | undefined): readonly AddonStep[] {
  const allowed = stepsAllowedBy(tool, plan)
  return ADDON_STEPS.filter(step => allowed?.get(step) === 'needs_paid_plan')
}

/** Reads the plan out of Runway's account answer. Without its name, the video models that it opens tell it. */
export function readRunwayPlan(answer: unknown): ToolPlan | undefined {
  const named = planNamedIn(answer)
  if (named) return named
  for (const [key, value] of pairsIn(answer)) {
    if (key === 'availableVideoModels' && Array.isArray(value)) return value.length > 0 ? 'paid' : 'free'
  }
  return undefined
}

/** Reads the plan out of Canva's account answer. */
export function readCanvaPlan(answer: unknown): ToolPlan | undefined {
  return planNamedIn(answer)
}

function allowance(rule: PlanRule, plan: string | undefined, step: AddonStep): PlanAllowance {
  if (!rule.does.includes(step)) return 'not_offered'
  if (plan === 'paid' || rule.onAnyPlan.includes(step)) return 'yes'
  if (plan !== 'free') return 'unknown'
  return rule.onFreePlan.includes(step) ? 'yes' : 'needs_paid_plan'
}

function planNamedIn(answer: unknown): ToolPlan | undefined {
  for (const [key, value] of pairsIn(answer)) {
    const plan = PLAN_KEY.test(key) ? planNamed(value) : undefined
    if (plan) return plan
  }
  return undefined
}

function planNamed(value: unknown): ToolPlan | undefined {
  const texts = isRecord(value) ? [value.name, value.type, value.tier] : [value]
  const text = texts.find(item => typeof item === 'string') ?? ''
  if (FREE_WORD.test(text)) return 'free'
  return PAID_WORDS.test(text) ? 'paid' : undefined
}

/** Every key of an answer and of the records in it, with its value; a record's own pairs follow it at once. */
function* pairsIn(value: unknown, levels = KEY_LEVELS): Generator<readonly [key: string, value: unknown]> {
  if (levels === 0 || !isRecord(value)) return
  for (const pair of Object.entries(value)) {
    yield pair
    yield* pairsIn(pair[1], levels - 1)
  }
}
