import type { Fix } from '../../checks/fixes/check-fixes.ts'
import type { Repair } from '../../checks/fixes/repairs.ts'
import { ownValue } from '../../core/own-value.ts'
import { isTime, type RuleResult } from '../../core/parsed.ts'
import { addSpent } from '../../costs/spent-by-tool.ts'
import type { OrderMark, PaidJob } from './journal-entry.ts'
import type { WaitingFix } from './journal-fixes.ts'
import { repaintForStep } from './journal-notes.ts'
import { type AiUsagePause, isStepFinished, type JournalEntry, type StepJournal } from './step-journal.ts'

// All changes are pure: they return a new journal, or the very same one where nothing changes.

/** The ids of a Recipe's steps, in their order. */
type Steps = readonly string[]

type KeptFields = Pick<StepJournal, 'steps' | 'fixes' | 'spentBefore' | 'perhapsSpent' | 'fixSpent'>

/** Adds what the jobs of removed entries cost to `spentBefore`: what was paid stays paid. */
export function remembering(
  journal: StepJournal,
  forgotten: readonly Pick<JournalEntry, 'jobs'>[],
): StepJournal {
  const jobs = forgotten.flatMap(entry => entry.jobs ?? [])
  if (jobs.length === 0) return journal
  const spentBefore = jobs.reduce(
    (spent, { tool, credits }) => addSpent(spent, tool, credits),
    journal.spentBefore,
  )
  return { ...journal, spentBefore }
}

/** Forgets the steps after a position, so that they are made again; after -1 come all of them. */
export function forgetStepsAfter(
  journal: StepJournal,
  steps: Steps,
  position: number,
  { keepWaitingFix = false, keep = [] }: { readonly keepWaitingFix?: boolean; readonly keep?: Steps } = {},
): StepJournal {
  const forgotten = steps.slice(position + 1).filter(id => !keep.includes(id))
  const left = forgetSteps(journal, forgotten)
  return keepWaitingFix ? left : without(left, 'waitingFix')
}

/**
 * Forgets the steps after a position since what they are made from is new. A step among them that was to paint only some
 * plates again paints them all.
 */
export function makeAfreshAfter(
  journal: StepJournal,
  steps: Steps,
  position: number,
  keep: Steps = [],
): StepJournal {
  const isOver = steps.slice(position + 1).some(step => repaintForStep(journal, step))
  const fixes = journal.fixes?.map((fix, place, all) => (place === all.length - 1 ? wholeFix(fix) : fix))
  return forgetStepsAfter(isOver && fixes ? { ...journal, fixes } : journal, steps, position, { keep })
}

/**
 * Forgets an order that was never answered and the jobs that were lost, so that the step orders again. What the order
 * cost, if it was charged, goes to `perhapsSpent`.
 */
export function forgetLostOrder(journal: StepJournal, step: string): StepJournal {
  const entry = ownValue(journal.steps, step)
  if (!entry) return journal
  const { ordering, jobs = [], ...others } = entry
  const lost = jobs.filter(job => job.lost)
  if (!ordering && lost.length === 0) return journal
  const kept = jobs.filter(job => !job.lost)
  const changed = { ...others, ...(kept.length > 0 && { jobs: kept }) }
  const perhaps = ordering && unansweredCost(ordering, jobs)
  const perhapsSpent =
    ordering && perhaps ? addSpent(journal.perhapsSpent, ordering.tool, perhaps) : undefined
  return remembering(
    { ...journal, steps: { ...journal.steps, [step]: changed }, ...(perhapsSpent && { perhapsSpent }) },
    [{ jobs: lost }],
  )
}

/** Adds what a round's paid repairs cost to what fixes have spent. */
export function addFixSpent(
  journal: StepJournal,
  repairs: readonly Pick<Repair, 'round' | 'cost'>[],
  round: number,
): StepJournal {
  const costs = repairs.flatMap(({ round: of, cost }) => (of === round && 'tool' in cost ? [cost] : []))
  const fixSpent = costs.reduce(
    (spent, { tool, amount }) => (amount !== null && amount > 0 ? addSpent(spent, tool, amount) : spent),
    journal.fixSpent,
  )
  return fixSpent === journal.fixSpent ? journal : { ...journal, fixSpent }
}

/** Sends the Post back to an earlier step for a fix. Throws when the Recipe has no such step. */
export function sendBack(
  journal: StepJournal,
  steps: Steps,
  fix: Fix,
  { startedFix = journal.startedFix }: { readonly startedFix?: string } = {},
): StepJournal {
  return {
    ...sentBack(journal, steps, fix),
    fixing: true,
    ...(startedFix !== undefined && { startedFix }),
    ...(journal.repairs && !fix.byPerson && { repairs: journal.repairs }),
  }
}

/** Sends the Post back for a Redo, after which its own rounds of fixes start afresh. */
export function sendBackForRedo(journal: StepJournal, steps: Steps, fix: Fix): StepJournal {
  if (!fix.redo) throw new Error('Only a Redo is sent back this way.')
  return sentBack(journal, steps, fix)
}

/** Starts the fix that waits, when it is the one that a person pressed. */
export function startWaitingFix(
  journal: StepJournal,
  steps: Steps,
  id: string,
): RuleResult<StepJournal, 'no_fix_waiting' | 'other_fix_waiting'> {
  const { waitingFix, startedFix } = journal
  if (!waitingFix) {
    return startedFix === id ? { ok: true, value: journal } : { ok: false, rule: 'no_fix_waiting' }
  }
  if (waitingFix.id !== id) return { ok: false, rule: 'other_fix_waiting' }
  if (waitingFix.why === 'credit_cap' || waitingFix.why === 'free_allowance') {
    // Its round had begun, and goes on from the step that stopped.
    return { ok: true, value: { ...without(journal, 'waitingFix'), fixing: true, startedFix: id } }
  }
  const fix: Fix = { ...waitingFix.fix, byPerson: true }
  return { ok: true, value: sendBack(journal, steps, fix, { startedFix: id }) }
}

export function keepFix(journal: StepJournal, waitingFix: WaitingFix): StepJournal {
  return { ...without(journal, 'fixing'), waitingFix }
}

export function fixJudged(journal: StepJournal): StepJournal {
  return without(journal, 'fixing')
}

export function keepRecipeChange(
  journal: StepJournal,
  { id, why }: NonNullable<StepJournal['recipeChange']>,
): StepJournal {
  return { ...without(journal, 'waitingRedo'), recipeChange: { id, why } }
}

/** The change of the Recipe that a Redo was found to need. */
export function recipeChangeKept({ recipeChange }: StepJournal, redo: string): StepJournal['recipeChange'] {
  return recipeChange?.id === redo ? recipeChange : undefined
}

export function redoStarted({ fixes = [] }: StepJournal, redo: string): boolean {
  return fixes.some(fix => fix.redo?.id === redo)
}

export function keepAiUsagePause(journal: StepJournal, { step, resumesAt }: AiUsagePause): StepJournal {
  return { ...journal, aiUsagePause: { step, resumesAt } }
}

export function endAiUsagePause(journal: StepJournal): StepJournal {
  return without(journal, 'aiUsagePause')
}

/** Whether a pause is over; one without a readable end counts as over. */
export function aiUsagePauseDue({ resumesAt }: AiUsagePause, now: number): boolean {
  return !isTime(resumesAt) || Date.parse(resumesAt) <= now
}

/** The position at which a making starts; past the last step when all are finished. */
export function firstUnfinishedStep(
  steps: Steps,
  journal: StepJournal,
  isOutputPresent: (step: string) => boolean,
): number {
  const entries = new Map(Object.entries(journal.steps))
  const first = steps.findIndex(id => !isStepFinished(entries.get(id), isOutputPresent(id)))
  return first < 0 ? steps.length : first
}

/** The fields that a journal keeps when its Post is sent back; all others are dropped. */
function sentBack(journal: StepJournal, steps: Steps, fix: Fix): KeptFields {
  const position = steps.indexOf(fix.from)
  if (position < 0) {
    throw new Error(
      `Step "${fix.from}" is not one of the Recipe's steps, so the Post cannot be sent back to it.`,
    )
  }
  const later = forgetStepsAfter(journal, steps, position, { keep: fix.keep })
  const { steps: entries, spentBefore, perhapsSpent, fixSpent } = forgetSteps(later, [fix.from])
  return {
    steps: entries,
    fixes: [...(journal.fixes ?? []), fix],
    ...(spentBefore && { spentBefore }),
    ...(perhapsSpent && { perhapsSpent }),
    ...(fixSpent && { fixSpent }),
  }
}

function wholeFix({ repaint, ...fix }: Fix): Fix {
  return fix
}

/** The answer for some of its plates may have come. */
export function unansweredCost({ price = 0, plates }: OrderMark, jobs: readonly PaidJob[]): number {
  const unanswered = plates?.filter(name => !jobs.some(({ ids }) => ownValue(ids, 'plate') === name))
  return price * (unanswered?.length ?? 1)
}

function forgetSteps(journal: StepJournal, ids: Steps): StepJournal {
  const isForgotten = ([id]: [string, JournalEntry]) => ids.includes(id)
  const entries = Object.entries(journal.steps)
  const forgotten = entries.filter(isForgotten)
  if (forgotten.length === 0) return journal
  const steps = Object.fromEntries(entries.filter(entry => !isForgotten(entry)))
  return remembering(
    { ...journal, steps },
    forgotten.map(([, entry]) => entry),
  )
}

function without<Field extends Exclude<keyof StepJournal, 'steps'>>(
  journal: StepJournal,
  field: Field,
): StepJournal {
  if (journal[field] === undefined) return journal
  const changed = { ...journal }
  delete changed[field]
  return changed
}
