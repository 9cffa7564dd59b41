import { dirname, join } from 'node:path'
import { type PickUpStandIns, readPickUpStandIns } from '@vellora/records/addons/routing/stand-in-making.ts'
import { fieldsOf, isRecord, isText, valueRead } from '@vellora/records/core/parsed.ts'
import { isSpentByTool, type SpentByTool } from '@vellora/records/costs/spent-by-tool.ts'
import { type AutopilotOk, readAutopilotOk } from '@vellora/records/making/autopilot-cost.ts'
import { parseStepJournal, type StepJournal } from '@vellora/records/making/journal/step-journal.ts'
import type { MakingPost } from '@vellora/records/making/making-post.ts'
import { type ApprovedTotals, raisedTotals } from '@vellora/records/making/paid/cost-approval.ts'
import { spentByTool } from '@vellora/records/making/repair-rounds.ts'
import { jsonFile } from '../../files/json-file.ts'
import { readJournal } from '../../runner/journal-file.ts'

/** Where the record lay at first, in the Post's folder. */
export const OLD_OK_FILE = 'pick-up-ok.json'

/** Beside the Posts: what comes into a Post's folder was in part written by others. */
const OKS_FOLDER = 'Pick-ups'

/** What was OK'd when a Post was picked up. */
export type PickUpOk = {
  readonly standIns: PickUpStandIns
  /** The most that the Post may cost, by tool, and the Credit caps that were seen; missing where nobody was shown it. */
  readonly totals?: AutopilotOk | undefined
  /** Of a Post that goes on from what lies here: what it had cost by then, with what was left to pay. */
  readonly goingOn?: ApprovedTotals | undefined
  /** There once a remake that came from another Computer was brought here. */
  readonly brought?: BroughtRemake | undefined
  /** What lay here of a remake could not be read, so it is brought from online too. */
  readonly wasDamaged?: true
}

/** What was online of a remake that came from another Computer. */
export type BroughtRemake = {
  /** Of the Version that it makes anew. */
  readonly carriedOn?: StepJournal['carriedOn']
  /** Of the remake itself: the step that it went back to, and what it had paid by then. */
  readonly remade?: { readonly from: string; readonly spent: SpentByTool }
}

/** Keeps what the receipt of a pick-up showed. */
export function keepPickUpOk(
  postsFolder: string,
  postId: string,
  ok: PickUpOk & { readonly pickedUpAt: string },
): Promise<void> {
  return jsonFile(okFile(postsFolder, postId)).write(ok)
}

/** What a Post has cost that goes on from its folder, with what is left to pay; undefined when it has cost nothing. */
export async function costGoingOn(
  postFolder: string,
  left: ApprovedTotals,
): Promise<ApprovedTotals | undefined> {
  const spent = await readJournal(postFolder).then(spentByTool, () => ({}))
  return Object.keys(spent).length > 0 ? raisedTotals(spent, left) : undefined
}

/** What was OK'd at this very pick-up; a record of an earlier one does not count. */
export async function pickUpOkOf(
  postsFolder: string,
  { postId, pickedUpAt }: Pick<MakingPost, 'postId' | 'pickedUpAt'>,
): Promise<PickUpOk> {
  if (pickedUpAt === undefined) return { standIns: {} }
  for (const file of [okFile(postsFolder, postId), join(postsFolder, postId, OLD_OK_FILE)]) {
    const kept = fieldsOf(await jsonFile(file).read())
    if (kept.pickedUpAt !== pickedUpAt) continue
    return {
      standIns: readPickUpStandIns(kept.standIns) ?? {},
      totals: withCapsSeen(readAutopilotOk(kept.totals)),
      goingOn: readAutopilotOk(kept.goingOn),
      brought: readBrought(kept.brought),
      ...(kept.wasDamaged === true && { wasDamaged: true }),
    }
  }
  return { standIns: {} }
}

/**
 * An OK that was kept before the caps were was a person's, and held over every cap. Only a standing OK holds the fixes, and
 * has no caps where none were passed.
 */
function withCapsSeen(totals: AutopilotOk | undefined): AutopilotOk | undefined {
  if (!totals || totals.withFixes || totals.overCaps) return totals
  return { ...totals, overCaps: { higgsfield: 0, heygen: 0 } }
}

function readBrought(value: unknown): PickUpOk['brought'] {
  if (!isRecord(value)) return undefined
  const journal = valueRead(parseStepJournal({ carriedOn: value.carriedOn, steps: {} }))
  const { from, spent } = fieldsOf(value.remade)
  return (
    journal && {
      carriedOn: journal.carriedOn,
      ...(isText(from) && isSpentByTool(spent) && { remade: { from, spent } }),
    }
  )
}

function okFile(postsFolder: string, postId: string): string {
  return join(dirname(postsFolder), OKS_FOLDER, `${postId}.json`)
}
