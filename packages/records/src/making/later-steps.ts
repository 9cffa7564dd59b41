import { folderOf } from '../checks/fixes/check-fixes.ts'
import { ownValue } from '../core/own-value.ts'
import { toolPaidBy } from '../costs/paid-steps.ts'
import type { SpentByTool } from '../costs/spent-by-tool.ts'
import type { Step } from '../recipes/recipe.ts'
import { CHATTERBOX_VOICE_ACTION } from '../steps/tools/chatterbox-voice-step.ts'
import { type CarriedStep, type IsOnline, keptWhole } from './carry-on.ts'
import type { JournalEntry, StepJournal } from './journal/step-journal.ts'
import { withOrders } from './step-orders.ts'
import type { SavedStep } from './step-results.ts'

type LaterStep = { readonly made: CarriedStep } | { readonly id: string; readonly entry: JournalEntry }

type FittingSteps = { readonly ids: readonly string[]; readonly anewFrom: number }

/** What is kept online after the steps that a Post carries on from. */
export type LaterSteps = {
  readonly made: readonly CarriedStep[]
  /** The journal's entries of the unfinished steps, by which their next try collects what was ordered for them. */
  readonly ordered: StepJournal['steps']
  /** What other orders cost: they came of a step that is made anew, and do not fit any more. */
  readonly spentBefore: SpentByTool
}

/**
 * What was made and ordered from the first unfinished step on, as far as it was paid for and comes of the same. A step
 * counts as unfinished when only its files could not be sent, and then what others made from it still fits.
 */
export function laterSteps(
  steps: readonly Step[],
  first: number,
  saved: readonly SavedStep[],
  isOnline: IsOnline,
): LaterSteps {
  const later = steps.map((_, position) =>
    position < first ? undefined : laterStep(steps, position, saved, isOnline),
  )
  const { ids } = fittingFrom(steps, first, (_, position) => later[position] !== undefined)
  const fitting = later.flatMap((step, position) => {
    if (!step || !ids.includes(steps[position]?.id ?? '')) return []
    return [position === first ? step : withMark(step)]
  })
  const paid = fitting.slice(0, fitting.findLastIndex(wasPaid) + 1)
  const ordered = Object.fromEntries(paid.flatMap(step => ('entry' in step ? [[step.id, step.entry]] : [])))
  const others = saved.filter(({ step, orders }) => orders && !Object.hasOwn(ordered, step))
  return {
    made: paid.flatMap(step => ('made' in step ? step.made : [])),
    ordered,
    spentBefore: withOrders({}, Object.fromEntries(others.map(entry => [entry.step, unfinished(entry)]))),
  }
}

/** The steps after an unfinished one that still fit once that one is made, and where the first comes that does not. */
export function laterStepsThatFit(
  steps: readonly Step[],
  journal: Pick<StepJournal, 'steps'>,
  unfinished: number,
): FittingSteps {
  const { ids, anewFrom } = fittingFrom(steps, unfinished, (step, position) => {
    const entry = ownValue(journal.steps, step.id)
    if (position === unfinished) return isMadeTheSame(step, entry)
    return entry?.fits === true && (entry.state === 'done' || isMadeTheSame(step, entry))
  })
  return { ids: ids.filter(id => id !== steps[unfinished]?.id), anewFrom }
}

/** What another Computer bought that still fits when this step is made anew. */
export function boughtApartFrom(
  step: Step,
  steps: readonly Step[],
  journal: Pick<StepJournal, 'steps'>,
): readonly string[] {
  return boughtFromBefore(steps, steps.indexOf(step)).filter(id => ownValue(journal.steps, id)?.fits)
}

/** All steps up to the first that is made anew, and then what was bought from finished steps alone. */
function fittingFrom(
  steps: readonly Step[],
  first: number,
  fits: (step: Step, position: number) => boolean,
): FittingSteps {
  const misfits = steps.filter((step, position) => position >= first && !fits(step, position))
  const anewFrom = misfits[0] ? steps.indexOf(misfits[0]) : steps.length
  const together = steps.slice(first, anewFrom).map(({ id }) => id)
  const others = boughtFromBefore(steps, first).filter(
    id => !together.includes(id) && !misfits.some(misfit => misfit.id === id),
  )
  return { ids: [...together, ...others], anewFrom }
}

/** The later tool steps that read only what comes before a step. What is still ordered may have to be ordered again. */
function boughtFromBefore(steps: readonly Step[], position: number): readonly string[] {
  const before = steps.slice(0, position).map(({ id }) => id)
  return steps
    .slice(position + 1)
    .filter(({ kind, reads }) => kind === 'tool' && reads.every(path => before.includes(folderOf(path))))
    .map(({ id }) => id)
}

function laterStep(
  steps: readonly Step[],
  position: number,
  saved: readonly SavedStep[],
  isOnline: IsOnline,
): LaterStep | undefined {
  const made = keptWhole(steps, position, saved, isOnline)
  if (made) return made === 'files_not_online' ? undefined : { made }
  const step = steps[position]
  const result = saved.find(entry => entry.step === step?.id && entry.position === position)
  const entry = result?.state === 'failed' ? unfinished(result) : undefined
  return step && entry && isMadeTheSame(step, entry) ? { id: step.id, entry } : undefined
}

/**
 * What was ordered is collected, unless a Stand-in makes the step now. Code counts as making the same of the same files,
 * even where it also takes something of the Library: else what was bought after it would be bought again. Only Chatterbox
 * doesn't, which speaks in other times on each try.
 */
function isMadeTheSame(step: Step, entry: JournalEntry | undefined): boolean {
  if (!entry) return false
  const isCode = step.kind === 'built_in' && toolPaidBy(step) === undefined
  if (entry.jobs || entry.ordering) return !isCode
  return isCode && step.reads.length > 0 && step.settings.action !== CHATTERBOX_VOICE_ACTION
}

function unfinished({ attempts, startedAt, orders }: SavedStep): JournalEntry {
  return { state: 'failed', attempts, ...orders, ...(startedAt && { startedAt }) }
}

function withMark(step: LaterStep): LaterStep {
  const fits = true
  return 'made' in step ? { made: { ...step.made, fits } } : { ...step, entry: { ...step.entry, fits } }
}

function wasPaid(step: LaterStep): boolean {
  if ('made' in step) return step.made.creditsUsed > 0
  return step.entry.jobs !== undefined || step.entry.ordering !== undefined
}
