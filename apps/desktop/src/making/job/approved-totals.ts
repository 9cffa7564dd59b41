import { receiptStepsOf } from '@vellora/records/checks/fixes/fix-cap.ts'
import { COST_TOOLS, type CostTool, NO_CREDIT_CAPS } from '@vellora/records/costs/cost-tools.ts'
import { type SpentByTool, spentOn } from '@vellora/records/costs/spent-by-tool.ts'
import { approvedAfterCarryOn } from '@vellora/records/making/carry-on.ts'
import {
  type ApprovedTotals,
  approvedForMaking,
  highestTotals,
  raisedTotals,
} from '@vellora/records/making/paid/cost-approval.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { messageOf } from '../../base/error-message.ts'
import type { Beginning } from './begin-from-folder.ts'
import type { PostJob } from './making-dependencies.ts'
import type { BroughtRemake, PickUpOk } from './pick-up-ok.ts'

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
