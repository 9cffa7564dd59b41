import { type FixCap, fixLinesOf } from '../checks/fixes/fix-cap.ts'
import {
  fieldsOf,
  isFilledTextList,
  isNotNegative,
  isText,
  type ReadResult,
  unreadable,
} from '../core/parsed.ts'
import { by, optional, type Read, readable, readerOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { type CostTool, type CreditCaps, isCostTool } from '../costs/cost-tools.ts'
import { type OrderedStep, readOrderedStep } from '../costs/ordered-steps.ts'
import { type PricedStep, paidStepsOf, toolPaidBy } from '../costs/paid-steps.ts'
import { addSpent, type SpentByTool } from '../costs/spent-by-tool.ts'
import type { Step } from '../recipes/recipe.ts'
import type { AutopilotOk } from './autopilot-cost.ts'
import type { CarriedOn } from './journal/step-journal.ts'
import { type ApprovedTotals, approvedForMaking, raisedTotals } from './paid/cost-approval.ts'
import { filesCoverRoots, ownStepFiles, type StepFile, stepFileRoots } from './step-files.ts'
import { type SavedStep, stepWritesText } from './step-results.ts'
import { stepResultIsSaved } from './step-size.ts'

/** Why a Post can't carry on where another Computer left off; a missing file's step goes by its name. */
export type NothingToCarryOn =
  | { readonly available: false; readonly reason: 'nothing_made' }
  | { readonly available: false; readonly reason: 'files_not_online'; readonly step: string }

const readSpentStep = readerOf({
  step: by(readerOf({ id: isText, name: isText, tool: optional(isText) })),
  creditsUsed: isNotNegative,
})
type SpentStep = Read<typeof readSpentStep>

/** What carrying on would keep, as the online service foresees it: with no step, what was ordered for the first one. */
export type CarryOnPreview = (
  | { readonly available: true; readonly steps: readonly SpentStep[] }
  | NothingToCarryOn
) & {
  /** What the Post is made from lies on the other Computer alone, so it can't start over. */
  readonly videoElsewhere?: true
  /** The steps that were paid for so far, by whoever made them. */
  readonly paid?: readonly string[]
  /** The unfinished steps for which the other Computer had ordered. Only who ordered can collect. */
  readonly ordered?: readonly OrderedStep[]
  /** A new version is made, and nobody knows yet which of the other steps it takes. */
  readonly atMost?: true
}

/** A finished step that another Computer made and this one takes over. */
export type CarriedStep = Omit<SavedStep, 'state' | 'error' | 'step' | 'savedAt'> & {
  readonly step: Pick<Step, 'id' | 'name' | 'tool' | 'writes'>
  /** It comes after one that is made again, the same. */
  readonly fits?: true
}

/** Whether a file that a step left is still online. */
export type IsOnline = (step: string, file: StepFile) => boolean

export type CarryOnPlan =
  | { readonly available: true; readonly steps: readonly CarriedStep[] }
  | Extract<NothingToCarryOn, { readonly reason: 'nothing_made' }>
  | (Extract<NothingToCarryOn, { readonly reason: 'files_not_online' }> & {
      /** The steps that could be taken over all the same. */
      readonly before: readonly CarriedStep[]
    })

export function carryOnWhy(plan: NothingToCarryOn): string {
  return plan.reason === 'nothing_made'
    ? t(
        'Nothing has been made of this Post yet, so there is nothing to carry on from. Start over makes it from the first step.',
      )
    : t(
        'The files of {step} are not online, so this Post cannot carry on where they left off. Start over makes it again from the first step.',
        { step: plan.step },
      )
}

export function readCarryOnPreview(body: unknown): ReadResult<CarryOnPreview> {
  const { available, reason, step, steps, videoElsewhere, paid, ordered, atMost } = fieldsOf(
    fieldsOf(body).carryOn,
  )
  const elsewhere = {
    ...(videoElsewhere === true && ({ videoElsewhere } as const)),
    ...(isFilledTextList(paid) && { paid }),
    ...(atMost === true && ({ atMost } as const)),
    ...(Array.isArray(ordered) && { ordered: readable(ordered, readOrderedStep) }),
  }
  if (typeof available !== 'boolean') {
    return unreadable(t("The online service's answer does not say whether the Post can be carried on."))
  }
  if (!available) {
    if (reason === 'nothing_made') return { ok: true, value: { available, reason, ...elsewhere } }
    return reason === 'files_not_online' && isText(step)
      ? { ok: true, value: { available, reason, step, ...elsewhere } }
      : unreadable(t("The online service's answer does not say why the Post cannot be carried on."))
  }
  const collects = elsewhere.ordered?.some(({ yours }) => yours) ?? false
  if (!Array.isArray(steps) || (steps.length === 0 && !collects)) {
    return unreadable(t("The online service's answer lists no step to carry on from."))
  }
  const read = readable(steps, readSpentStep)
  return read.length === steps.length
    ? { ok: true, value: { available, steps: read, ...elsewhere } }
    : unreadable(t("The online service's answer names a step it does not describe."))
}

/** Takes over the first steps of a Recipe, up to one whose result is not kept whole. */
export function planCarryOn(
  steps: readonly Step[],
  saved: readonly SavedStep[],
  isOnline: IsOnline,
): CarryOnPlan {
  const carried: CarriedStep[] = []
  for (const [position, step] of steps.entries()) {
    const kept = keptWhole(steps, position, saved, isOnline)
    if (!kept) break
    if (kept === 'files_not_online') {
      return { available: false, reason: kept, step: step.name, before: carried }
    }
    carried.push(kept)
  }
  return carried.length > 0
    ? { available: true, steps: carried }
    : { available: false, reason: 'nothing_made' }
}

/** What is kept of a finished step; `undefined` of any other. */
export function keptWhole(
  steps: readonly Step[],
  position: number,
  saved: readonly SavedStep[],
  isOnline: IsOnline,
): CarriedStep | 'files_not_online' | undefined {
  const step = steps[position]
  const result = saved.find(entry => entry.step === step?.id)
  if (!step || !result || !stepResultIsSaved(step)) return undefined
  if (result.state !== 'done' || result.position !== position) return undefined
  if (stepWritesText(step) && result.text === null) return undefined
  const files = ownStepFiles(steps, position, result.files)
  const areKept =
    filesCoverRoots(stepFileRoots(steps, position), files) && files.every(file => isOnline(step.id, file))
  return areKept ? carriedStep(step, { ...result, files }) : 'files_not_online'
}

/** Where nobody chooses whether to carry on, also what comes before a step whose files are gone. */
export function stepsCarriedOn(plan: CarryOnPlan): readonly CarriedStep[] {
  if (plan.available) return plan.steps
  return plan.reason === 'files_not_online' ? plan.before : []
}

export function spentOfCarried(
  carried: readonly {
    readonly step: { readonly tool?: string }
    readonly creditsUsed: number
  }[],
): SpentByTool {
  let spent: SpentByTool = {}
  for (const { step, creditsUsed } of carried) {
    if (creditsUsed > 0 && isCostTool(step.tool)) spent = addSpent(spent, step.tool, creditsUsed)
  }
  return spent
}

/** What the step journal keeps of a carrying on. */
export function carriedOnOf(
  carried: readonly SpentStep[],
  { partial = false }: { readonly partial?: boolean } = {},
): CarriedOn {
  return {
    steps: carried.map(({ step }) => step.id),
    spent: spentOfCarried(carried),
    ...(partial && { partial }),
  }
}

/** What a carried-on Post may spend, on the steps taken over too. Throws for a step without a price. */
export function approvedAfterCarryOn({
  steps,
  carriedOn: { steps: ids, spent },
  fixCap,
  ...asked
}: {
  readonly steps: readonly PricedStep[]
  readonly carriedOn: CarriedOn
  readonly creditCaps?: CreditCaps
  readonly notConnected?: readonly CostTool[]
  readonly agreed?: AutopilotOk | undefined
  readonly extras?: ApprovedTotals
  readonly fixCap?: FixCap
}): ApprovedTotals {
  const paid = [
    ...paidStepsOf(steps.filter(({ id }) => !ids.includes(id))),
    ...(fixCap ? fixLinesOf({ steps, fixCap }) : []),
  ]
  return raisedTotals(approvedForMaking({ paid, spent, ...asked }), spent)
}

function carriedStep(made: Step, result: SavedStep): CarriedStep {
  const { id, name, writes, tool = toolPaidBy(made) } = made
  const { position, text, attempts, assets, creditsUsed, files, startedAt, activeMs, size } = result
  return {
    position,
    step: { id, name, ...(tool !== undefined && { tool }), writes },
    text,
    attempts,
    assets,
    creditsUsed,
    files,
    ...(startedAt !== undefined && { startedAt }),
    ...(activeMs !== undefined && { activeMs }),
    ...(size && { size }),
  }
}
