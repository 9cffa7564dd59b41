import { isPositive } from '../../core/parsed.ts'
import { rounded } from '../../core/rounding.ts'
import { oneOf } from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import { COST_TOOLS, type CostTool } from '../../costs/cost-tools.ts'
import { type CostEstimate, type PaidStep, type PricedStep, paidStepsOf } from '../../costs/paid-steps.ts'
import { isElevenLabsTries } from '../elevenlabs-tries.ts'

/** How much a Post may spend on fixes that it makes by itself. */
export const FIX_CAPS = ['free', 'small', 'one_post'] as const
export type FixCap = (typeof FIX_CAPS)[number]
export const isFixCap = oneOf(FIX_CAPS)
export const DEFAULT_FIX_CAP: FixCap = 'small'

export const FIX_CAP_NAMES: Readonly<Record<FixCap, string>> = {
  free: 'Free fixes only',
  small: 'Small paid fixes',
  one_post: 'Up to one more Post',
}

/** The words of the Fixes setting. */
export const FIX_CAP_TEXT = {
  title: 'Fixes',
  lead: 'When a Check fails, Vellora fixes the Post itself and shows it to you after. Paid fixes stay inside what you pick here, and Vellora never asks.',
  group: 'How much a fix may cost',
  starts: 'Starts here',
  worked: 'On this Pipeline, for one Post, at most:',
  over: 'A fix that would go over waits for you, with its cost on the button.',
} as const

/** The part of what a Post costs to make that its fixes may cost on top. */
const SHARES: Readonly<Record<FixCap, number>> = { free: 0, small: 0.2, one_post: 1 }

/** The smallest amount that an allowance is counted in. */
const LEAST: Readonly<Record<CostTool, number>> = { higgsfield: 0.01, elevenlabs: 1, heygen: 0.01 }

const FIX_LINE_JOBS = {
  small: 'Small paid fixes, only if a Check fails',
  one_post: 'Up to one more Post, only if a Check fails',
} as const satisfies Partial<Record<FixCap, string>>

/** What a Post's price is worked out from. */
export type PostSpendFacts = {
  readonly steps: readonly PricedStep[]
  readonly fixCap: FixCap
  readonly estimate?: CostEstimate
}

/** What one Post may cost on a tool. */
export type PostSpend = {
  readonly tool: CostTool
  readonly make: number
  readonly fixes: number
  /** Both together. */
  readonly most: number
}

/** What fixes may spend on a tool on which making the Post costs `make`. */
export function fixAllowance(fixCap: FixCap, tool: CostTool, make: number): number {
  if (!isPositive(make)) return 0
  const least = LEAST[tool]
  const parts = Math.floor(rounded((make * SHARES[fixCap]) / least))
  return Number((parts * least).toFixed(2))
}

/** What one Post may cost, by tool. Throws for a step without a price, as the next two do. */
export function postSpendOf({ steps, fixCap, estimate }: PostSpendFacts): readonly PostSpend[] {
  const paid = paidStepsOf(steps, estimate)
  return COST_TOOLS.flatMap(tool => {
    const lines = paid.filter(line => line.tool === tool)
    if (lines.length === 0) return []
    const make = rounded(lines.reduce((sum, { amount }) => sum + amount, 0))
    const fixes = fixAllowance(fixCap, tool, make)
    return [{ tool, make, fixes, most: rounded(make + fixes) }]
  })
}

/** The lines of a receipt that set money aside for fixes. */
export function fixLinesOf(facts: PostSpendFacts): readonly PaidStep[] {
  const { fixCap } = facts
  if (fixCap === 'free') return []
  const line = { step: t('Fixes'), job: t(FIX_LINE_JOBS[fixCap]), kind: 'up_to', fixes: true } as const
  return postSpendOf(facts).flatMap(({ tool, fixes }) =>
    fixes > 0 ? [{ ...line, tool, amount: fixes }] : [],
  )
}

/** The whole receipt of a Post. */
export function receiptStepsOf(facts: PostSpendFacts): readonly PaidStep[] {
  return [...paidStepsOf(facts.steps, facts.estimate), ...fixLinesOf(facts)]
}

/** Older settings count how often a Post may use ElevenLabs. */
export function fixCapFromElevenLabsTries(tries: unknown): FixCap {
  return isElevenLabsTries(tries) && tries > 1 ? 'one_post' : 'small'
}

export function elevenLabsTriesOf(fixCap: FixCap): number {
  return fixCap === 'one_post' ? 2 : 1
}
