import type { ChecksReport } from '../checks/checks.ts'
import type { Repair } from '../checks/fixes/repairs.ts'
import { toHundredths } from '../core/rounding.ts'
import type { CostTool } from '../costs/cost-tools.ts'
import { addSpent, type SpentByTool, spentOn } from '../costs/spent-by-tool.ts'
import type { StepJournal } from './journal/step-journal.ts'

/** How many problems a report fails its Post for. */
export function mustFixCount(report: ChecksReport): number {
  return report.checks.reduce((count, { problems }) => count + problems.length, 0)
}

export function isWorseRound(latest: number, best: number): boolean {
  return latest > best
}

/** Gives a round's open repairs their outcome from the next report, in which only the wording may have changed. */
export function judgeRepairs(
  repairs: readonly Repair[],
  round: number,
  report: ChecksReport,
  { undone = false }: { readonly undone?: boolean } = {},
): readonly Repair[] {
  const isStillThere = ({ finding, step }: Repair) =>
    report.checks.some(
      ({ check, problems }) =>
        check === finding.check &&
        problems.some(problem => problem.step === step && problem.point === finding.point),
    )
  return endRepairs(repairs, round, repair => {
    if (undone) return 'undone'
    return isStillThere(repair) ? 'not_fixed' : 'fixed'
  })
}

/** Marks a round's open repairs when money ran out before the Checks could judge them. */
export function stopRepairs(repairs: readonly Repair[], round: number): readonly Repair[] {
  return endRepairs(repairs, round, () => 'stopped')
}

/** All that a Post's making has paid so far. */
export function spentByTool({ steps, spentBefore = {} }: StepJournal): SpentByTool {
  return Object.values(steps)
    .flatMap(({ jobs = [] }) => jobs)
    .reduce((spent, { tool, credits }) => addSpent(spent, tool, credits), spentBefore)
}

/** Shares what a round spent on a tool among the round's repairs that used it. */
export function chargeRepairs(
  repairs: readonly Repair[],
  round: number,
  before: SpentByTool,
  now: SpentByTool,
): readonly Repair[] {
  const paidWith = (tool: CostTool) => (repair: Repair) =>
    repair.round === round && 'tool' in repair.cost && repair.cost.tool === tool
  return repairs.map(repair => {
    if (repair.round !== round || !('tool' in repair.cost)) return repair
    const { tool } = repair.cost
    const spent = Math.max(0, spentOn(now, tool) - spentOn(before, tool))
    const amount = toHundredths(spent / repairs.filter(paidWith(tool)).length)
    return { ...repair, cost: { tool, amount } }
  })
}

function endRepairs(
  repairs: readonly Repair[],
  round: number,
  outcomeOf: (repair: Repair) => Repair['outcome'],
): readonly Repair[] {
  return repairs.map(repair =>
    repair.round === round && !repair.outcome ? { ...repair, outcome: outcomeOf(repair) } : repair,
  )
}
