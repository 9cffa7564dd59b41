import type { Fix } from '../checks/check-fixes.ts'
import type { Repair } from '../checks/repairs.ts'
import type { RuleResult } from '../core/parsed.ts'
import type { WaitingFix } from './journal-fixes.ts'
import { addSpent } from './spent-by-tool.ts'
import { type AiUsagePause, isStepFinished, type JournalEntry, type StepJournal } from './step-journal.ts'

/** Every change gives a new journal, or the very same one when nothing changes. Steps are ids in Recipe order. */
type Steps = readonly string[]

type Forgotten = Pick<JournalEntry, 'jobs'>

/** Keeps what the jobs cost whose entries go: it stays spent. */
export function remembering(journal: StepJournal, forgotten: readonly Forgotten[]): StepJournal {
  const jobs = forgotten.flatMap(entry => entry.jobs ?? [])
  if (jobs.length === 0) return journal
  const spentBefore = jobs.reduce(
    (spent, { tool, credits }) => addSpent(spent, tool, credits),
    journal.spentBefore ?? {},
  )
  return { ...journal, spentBefore }
}

/** Forgets the steps after a position, so that they are made again. After -1 are all of them. */
export function forgetStepsAfter(
  journal: StepJournal,
  steps: Steps,
  position: number,
  { keepWaitingFix = false, keep = [] }: { readonly keepWaitingFix?: boolean; readonly keep?: Steps } = {},
): StepJournal {
  const gone = new Set(steps.slice(position + 1).filter(id => !keep.includes(id)))
  const left = withoutEntries(journal, gone)
  return keepWaitingFix ? left : without(left, 'waitingFix')
}

/** Forgets an order that was lost or never answered, so that the step orders again. */
export function forgetLostOrder(journal: StepJournal, step: string): StepJournal {
  const entry = entryOf(journal, step)
  const lost = entry?.jobs?.filter(job => job.lost) ?? []
  if (!entry || (!entry.ordering && lost.length === 0)) return journal
  const { ordering, jobs = [], ...rest } = entry
  const left = jobs.filter(job => !job.lost)
  const changed = left.length > 0 ? { ...rest, jobs: left } : rest
  return remembering({ ...journal, steps: { ...journal.steps, [step]: changed } }, [{ jobs: lost }])
}

/** Adds what a round's paid repairs cost to what fixes have spent. */
export function addFixSpent(
  journal: StepJournal,
  repairs: readonly Pick<Repair, 'round' | 'cost'>[],
  round: number,
): StepJournal {
  let { fixSpent = {} } = journal
  let isCharged = false
  for (const { round: of, cost } of repairs) {
    if (of !== round || !('tool' in cost) || cost.amount === null || !(cost.amount > 0)) continue
    fixSpent = addSpent(fixSpent, cost.tool, cost.amount)
    isCharged = true
  }
  return isCharged ? { ...journal, fixSpent } : journal
}

/** Sends the Post back to an earlier step for a fix. Throws when the Recipe has no such step. */
export function sendBack(
  journal: StepJournal,
  steps: Steps,
  fix: Fix,
  { startedFix = journal.startedFix }: { readonly startedFix?: string } = {},
): StepJournal {
  const { repairs, ...sent } = sentBack(journal, steps, fix)
  return {
    ...sent,
    fixing: true,
    ...(startedFix !== undefined && { startedFix }),
    ...(repairs && !fix.byPerson && { repairs }),
  }
}
