import { isNumber, isTime } from '../core/parsed.ts'
import { by, oneOf, optional, type Read, readerOf } from '../core/shape.ts'
import { isCostTool } from '../costs/cost-tools.ts'
import { usageResumeAt } from '../making/ai/ai-usage-limits.ts'
import { type LimitNotice, readLimitNotice } from '../making/ai/ai-use.ts'

export const BUILD_WAIT_WHYS = ['post_due', 'plan_nearly_used', 'plan_out', 'signed_out'] as const

/** The share of the Member's AI plan from which a Build leaves the rest to their Posts. */
export const BUILD_PLAN_NEARLY_USED = 0.9

/** Why a Build waits, and until when if that is known. */
export const readBuildWait = readerOf({
  why: oneOf(BUILD_WAIT_WHYS),
  until: optional(isTime),
  /** The paid tool that was signed out of. */
  tool: optional(isCostTool),
})
export type BuildWait = Read<typeof readBuildWait>

/** What a Build sends to ask whether it may go on. */
export const readBuildTurnRequest = readerOf({
  /** The working time it still has. */
  leftMs: by(leftMs => (isNumber(leftMs) ? Math.max(leftMs, 0) : undefined)),
  plan: optional(by(readLimitNotice)),
  /** When the AI Account's usage comes back, if a step had to wait for it. */
  planOut: optional(isTime),
})
export type BuildTurnRequest = Read<typeof readBuildTurnRequest>

export type TurnFacts = BuildTurnRequest & {
  readonly now: number
  /** The Posts that this Computer is to make. */
  readonly posts: readonly { readonly deadline: string }[]
  /** The Member let the Build use the last of the plan. */
  readonly usesPlanUp?: boolean
}

/** What a Build has to wait for, or `undefined` when it may go. */
export function buildTurnWait(facts: TurnFacts): BuildWait | undefined {
  const { now, posts, plan, planOut, usesPlanUp = false } = facts
  if (posts.some(post => isDueBeforeBuild(post, facts))) return { why: 'post_due' }
  if (planOut !== undefined && Date.parse(planOut) > now) return { why: 'plan_out', until: planOut }
  if (!(usesPlanUp ? planUsedUp : planNearlyUsed)(plan, now)) return undefined
  const resetsAt = plan?.resetsAt === undefined ? undefined : Date.parse(plan.resetsAt)
  return { why: 'plan_nearly_used', until: new Date(usageResumeAt(resetsAt, now)).toISOString() }
}

/** Whether a Post is due before the Build could end. */
export function isDueBeforeBuild(
  { deadline }: TurnFacts['posts'][number],
  { now, leftMs }: Pick<TurnFacts, 'now' | 'leftMs'>,
): boolean {
  return Date.parse(deadline) <= now + Math.max(leftMs, 0)
}

export function planNearlyUsed(plan: LimitNotice | undefined, now: number): boolean {
  if (!plan || hasReset(plan, now)) return false
  if (plan.status === 'rejected') return true
  return plan.used === undefined ? plan.status === 'allowed_warning' : plan.used >= BUILD_PLAN_NEARLY_USED
}

export function planUsedUp(plan: LimitNotice | undefined, now: number): boolean {
  return plan !== undefined && !hasReset(plan, now) && (plan.status === 'rejected' || (plan.used ?? 0) >= 1)
}

function hasReset({ resetsAt }: LimitNotice, now: number): boolean {
  return resetsAt !== undefined && Date.parse(resetsAt) <= now
}
