import { join } from 'node:path'
import { type PickUpStandIns, readPickUpStandIns } from '@vellora/records/addons/routing/stand-in-making.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { readAutopilotOk } from '@vellora/records/making/autopilot-cost.ts'
import type { ApprovedTotals } from '@vellora/records/making/paid/cost-approval.ts'
import { jsonFile } from '../../files/json-file.ts'

export const PICK_UP_OK_FILE = 'pick-up-ok.json'

/** What was OK'd when a Post was picked up. */
export type PickUpOk = {
  readonly standIns: PickUpStandIns
  /** The most that the Post may cost, by tool; missing where nobody was shown it. */
  readonly totals?: ApprovedTotals | undefined
}

/** Keeps what the receipt of a pick-up showed. */
export function keepPickUpOk(postFolder: string, pickedUpAt: string, ok: PickUpOk): Promise<void> {
  return jsonFile(join(postFolder, PICK_UP_OK_FILE)).write({ pickedUpAt, ...ok })
}

/** What was OK'd at this very pick-up; a record of an earlier one does not count. */
export async function pickUpOkOf(postFolder: string, pickedUpAt: string | undefined): Promise<PickUpOk> {
  if (pickedUpAt === undefined) return { standIns: {} }
  const kept = fieldsOf(await jsonFile(join(postFolder, PICK_UP_OK_FILE)).read())
  if (kept.pickedUpAt !== pickedUpAt) return { standIns: {} }
  return {
    standIns: readPickUpStandIns(kept.standIns) ?? {},
    totals: readAutopilotOk(kept.totals) ?? undefined,
  }
}
