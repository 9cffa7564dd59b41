import { paidToolOf } from '@vellora/records/checks/fixes/check-fixes.ts'
import { DEFAULT_FIX_CAP, fixAllowance, postSpendOf } from '@vellora/records/checks/fixes/fix-cap.ts'
import type { FixRoom, FixSlot, StepPrice } from '@vellora/records/checks/fixes/fix-costs.ts'
import { rounded } from '@vellora/records/core/rounding.ts'
import { CAP_TOOLS, COST_TOOLS, type CostTool, NO_CREDIT_CAPS } from '@vellora/records/costs/cost-tools.ts'
import { paidStepsOf } from '@vellora/records/costs/paid-steps.ts'
import { spentOn } from '@vellora/records/costs/spent-by-tool.ts'
import { spentByTool } from '@vellora/records/making/repair-rounds.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import type { CapAmounts } from './paid/step-cost.ts'
import { entryOf, type RunState } from './run-state.ts'

/** Time kept for the upload when a round of fixes has to end before the Post goes out. */
export const UPLOAD_SPARE_MS = 300_000

type Amounts = Readonly<Partial<Record<CostTool, number>>>

/** The most that the fixes of this Post may spend in all. */
export function fixAllowances({ steps, options, journal }: RunState): Amounts {
  const { fixCap = DEFAULT_FIX_CAP } = options
  try {
    const spends = postSpendOf({ steps, fixCap })
    return Object.fromEntries(spends.map(({ tool, fixes }) => [tool, fixes]))
  } catch {
    // A step without a price: what the Post did cost stands for what it would.
    const spent = spentByTool(journal())
    const { fixSpent } = journal()
    return amounts(tool =>
      fixAllowance(fixCap, tool, rounded(spentOn(spent, tool) - spentOn(fixSpent, tool))),
    )
  }
}

/** What the fixes may still spend, and what making each paid step before a Check costs. */
export function fixRoom(run: RunState, stepsBefore: readonly Step[]): FixRoom {
  const allowed = fixAllowances(run)
  const { fixSpent } = run.journal()
  return {
    fixCap: run.options.fixCap ?? DEFAULT_FIX_CAP,
    left: amounts(tool => Math.max(0, rounded((allowed[tool] ?? 0) - spentOn(fixSpent, tool)))),
    prices: new Map(
      stepsBefore.flatMap(step => {
        const price = priceOf(run, step)
        return price ? [[step.id, price]] : []
      }),
    ),
  }
}

/** The time that a round of fixes has before the Post goes out. */
export function slotTime({ steps, options, clock, journal }: RunState, check: number): FixSlot | undefined {
  const { slotAt } = options
  if (slotAt === undefined) return undefined
  const times = steps.map(({ id }) => {
    const { activeMs: ms = 0, size } = entryOf(journal(), id) ?? {}
    return { id, ms, count: size?.count }
  })
  return {
    now: clock.now(),
    slotAt,
    stepMs: new Map(times.slice(0, check).map(({ id, ms, count }) => [id, { ms, count }])),
    afterMs: times.slice(check).reduce((sum, { ms }) => sum + ms, UPLOAD_SPARE_MS),
  }
}

/**
 * The Credit caps that hold now. What a person pays for is held to what they said OK to, with the cap in sight; a round
 * that the run started by itself asks nobody, and may go over the cap by the fixes' allowance alone.
 */
export function roundCaps(run: RunState): { readonly creditCaps?: CapAmounts; readonly fixes?: CapAmounts } {
  const { creditCaps, approved } = run.options.costApproval ?? {}
  const { fixing, fixes = [] } = run.journal()
  if (!creditCaps) return {}
  if (!fixing || fixes.at(-1)?.byPerson) return { creditCaps: NO_CREDIT_CAPS }
  const allowed = fixAllowances(run)
  const raised = CAP_TOOLS.flatMap(tool => {
    const cap = creditCaps[tool]
    return cap === undefined
      ? []
      : [
          {
            tool,
            fixes: allowed[tool] ?? 0,
            cap: Math.max(rounded(cap + (allowed[tool] ?? 0)), approved?.[tool] ?? 0),
          },
        ]
  })
  return {
    creditCaps: Object.fromEntries(raised.map(({ tool, cap }) => [tool, cap])),
    fixes: Object.fromEntries(raised.map(({ tool, fixes }) => [tool, fixes])),
  }
}

function priceOf(run: RunState, step: Step): StepPrice | undefined {
  const tool = paidToolOf(step)
  if (!tool) return undefined
  const jobs = (entryOf(run.journal(), step.id)?.jobs ?? []).filter(job => job.tool === tool)
  const cost = rounded(jobs.reduce((sum, { credits }) => sum + credits, 0))
  const estimate = estimateOf(step)
  if (jobs.length === 0) return estimate === undefined ? undefined : { tool, amount: estimate }
  if (tool !== 'higgsfield') return { tool, amount: cost }
  // Some of its plates may have been kept from a making before.
  const amount = Math.max(cost, estimate ?? 0)
  return { tool, amount, ...(cost > 0 && { count: (jobs.length * amount) / cost }) }
}

function estimateOf(step: Step): number | undefined {
  try {
    const lines = paidStepsOf([step])
    return lines.length === 0 ? undefined : rounded(lines.reduce((sum, { amount }) => sum + amount, 0))
  } catch {
    return undefined
  }
}

function amounts(amountOf: (tool: CostTool) => number): Amounts {
  return Object.fromEntries(COST_TOOLS.map(tool => [tool, amountOf(tool)]))
}
