import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import { receiptStepsOf } from '@vellora/records/checks/fixes/fix-cap.ts'
import { COST_TOOLS, type CostTool, NO_CREDIT_CAPS } from '@vellora/records/costs/cost-tools.ts'
import { type SpentByTool, spentOn } from '@vellora/records/costs/spent-by-tool.ts'
import { approvedAfterCarryOn } from '@vellora/records/making/carry-on.ts'
import type { StepJournal } from '@vellora/records/making/journal/step-journal.ts'
import {
  type ApprovedTotals,
  approvedForMaking,
  highestTotals,
  raisedTotals,
} from '@vellora/records/making/paid/cost-approval.ts'
import { spentByTool } from '@vellora/records/making/repair-rounds.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { messageOf } from '../../base/error-message.ts'
import { readJournal } from '../../runner/journal-file.ts'
import { carryOnFromOnline } from '../../runner/post-steps/carry-on.ts'
import { describeFailure } from '../../session/describe-failure.ts'
import { type MakingOutcome, STOPPED } from '../process/worker-protocol.ts'
import type { PostJob } from './making-dependencies.ts'
import type { BroughtRemake, PickUpOk } from './pick-up-ok.ts'

/** After a start that was not given. What the Computer has to make is listed anew by then. */
const START_AGAIN_MS = 10_000

export type Beginning = {
  /** Whether any step was begun, here or on another Computer. */
  readonly isBegun: boolean
  /** Nothing was made here or carried on, so there are no results online that the run must delete. */
  readonly startsEmpty: boolean
  readonly carriedOn: StepJournal['carriedOn']
  /** What the Post has cost so far. */
  readonly spent: SpentByTool
  /** The ids of the steps that are done. */
  readonly finished: readonly string[]
}

/**
 * Finds what is made already. An empty folder is filled with the steps whose results are kept online; with the Recipe's
 * `tools`, also those that a Stand-in made.
 */
export async function beginFromFolder(
  { post, deps, signal }: PostJob,
  { steps }: Recipe,
  postFolder: string,
  tools?: readonly StepTool[],
): Promise<Beginning> {
  const { postId, version, work, takeOver } = post
  const journalNow = () => readJournal(postFolder).catch(() => undefined)
  const before = await journalNow()
  const beginsEmpty =
    before !== undefined && Object.keys(before.steps).length === 0 && takeOver !== 'start_over'
  const carried =
    beginsEmpty && work.kind === 'make'
      ? await carryOnFromOnline({ postId, version, steps, tools, postFolder, signal }, deps)
      : []
  const journal = await journalNow()
  const begun = Object.entries(journal?.steps ?? {})
  const done = begun.filter(([, { state }]) => state === 'done')
  return {
    isBegun: begun.length > 0,
    startsEmpty: beginsEmpty && carried.length === 0,
    carriedOn: journal?.carriedOn,
    spent: journal ? spentByTool(journal) : {},
    finished: done.map(([id]) => id),
  }
}

/**
 * Asks the online service for the start of a Post of which nothing is made, and returns the job with the Credit caps that
 * it keeps from then on. Without the start it is asked for again soon, if the Post is still this Computer's to make.
 */
export async function withStart(job: PostJob, { isBegun }: Beginning): Promise<PostJob | MakingOutcome> {
  const { post, deps, signal } = job
  if (isBegun || post.work.kind !== 'make') return job
  try {
    return { ...job, post: { ...post, creditCaps: await deps.reports.begin(post) } }
  } catch (error) {
    if (signal.aborted) return STOPPED
    deps.log(`Post ${post.postId} is not begun now: ${describeFailure(error)}`)
    return { kind: 'paused', resumesAt: new Date(deps.clock.now() + START_AGAIN_MS).toISOString() }
  }
}

type KnownOk = Pick<Beginning, 'carriedOn'> & {
  readonly spent?: SpentByTool
  readonly notConnected: readonly CostTool[]
  readonly agreed?: PickUpOk['totals']
  readonly goingOn?: PickUpOk['goingOn']
  readonly remade?: BroughtRemake['remade']
}

/** The totals, per paid tool, that the Maker said OK to. The runner holds each paid call to them. */
export function approvedFor(
  job: Pick<PostJob, 'post' | 'deps'>,
  recipe: Recipe,
  known: KnownOk,
): ApprovedTotals {
  const approved = approvedByPrice(job, recipe, known)
  const { work, costExtras } = job.post
  // It may have cost more than its price before: what the receipt had left to pay would be asked again.
  return known.goingOn && work.kind === 'make'
    ? highestTotals(approved, raisedTotals(known.goingOn, costExtras))
    : approved
}

function approvedByPrice(
  { post, deps }: Pick<PostJob, 'post' | 'deps'>,
  { steps }: Recipe,
  known: KnownOk,
): ApprovedTotals {
  const { carriedOn, remade, notConnected, spent: spentBefore = {} } = known
  const { postId, work, takeOver, fixCap, costExtras, snap } = post
  // What another Computer paid for this remake is paid: only what comes after it is asked for.
  const extras = raisedTotals(costExtras, remade?.spent ?? {})
  // A part of a video may have been started by anybody, on the Computer that has the video.
  const agreement = { notConnected, agreed: known.agreed ?? (snap && {}) }
  // Who sends a Post back has seen the caps of that moment.
  const creditCaps = work.kind === 'make' || !agreement.agreed ? post.creditCaps : NO_CREDIT_CAPS
  // The receipt priced only the steps after those to be kept: making any of those again was never OK'd.
  const broughtNone = !carriedOn || (work.kind !== 'make' && carriedOn.steps.length === 0)
  // A remake that was picked up has a receipt of all steps.
  const isAllAgreed = work.kind !== 'make' && known.agreed !== undefined
  if (takeOver === 'carry_on' && !isAllAgreed && (broughtNone || carriedOn.partial)) {
    return raisedTotals(extras, carriedOn?.spent ?? {})
  }
  try {
    if (work.kind === 'make' && carriedOn) {
      return approvedAfterCarryOn({ steps, carriedOn, creditCaps, fixCap, extras, ...agreement })
    }
    // Who took a Post over with its voice has never seen a price for one: a remake that needs another shows it first.
    const knowsVoicePrice = !carriedOn?.spent.elevenlabs && !remade?.spent.elevenlabs
    const isPersonsWork =
      work.kind === 'fix'
        ? knowsVoicePrice || !takeOver
        : work.kind === 'redo' && work.approved && knowsVoicePrice
    const receipt = { paid: receiptStepsOf({ steps, fixCap }), creditCaps, ...agreement }
    const before = carriedOn
      ? paidBefore(carriedOn.spent, agreement.agreed ? {} : approvedForMaking(receipt))
      : {}
    return approvedForMaking({
      ...receipt,
      extras: raisedTotals(extras, before),
      ...(isPersonsWork && { personsWork: { spentBefore } }),
    })
  } catch (error) {
    deps.log(
      `Post ${postId}: no total can be worked out for its Recipe, so every paid call asks the Maker first: ${messageOf(error)}`,
    )
    return extras
  }
}

/**
 * What the Maker before paid for and the receipt left out. An OK to a price comes on top of it: else the same price would
 * be asked again.
 */
function paidBefore(spent: SpentByTool, receipt: ApprovedTotals): ApprovedTotals {
  const over = COST_TOOLS.flatMap(tool => {
    const amount = spentOn(spent, tool) - (receipt[tool] ?? 0)
    return amount > 0 ? [[tool, amount]] : []
  })
  return Object.fromEntries(over)
}
