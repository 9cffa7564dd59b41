import { join } from 'node:path'
import { type PickUpStandIns, readPickUpStandIns } from '@vellora/records/addons/routing/stand-in-making.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { jsonFile } from '../../files/json-file.ts'

export const PICK_UP_OK_FILE = 'pick-up-ok.json'

/** Keeps the Stand-ins that the receipt of a pick-up showed. */
export function keepPickUpOk(
  postFolder: string,
  pickedUpAt: string,
  standIns: PickUpStandIns,
): Promise<void> {
  return jsonFile(join(postFolder, PICK_UP_OK_FILE)).write({ pickedUpAt, standIns })
}

/** The Stand-ins that were OK'd at this very pick-up; a record of an earlier one does not count. */
export async function pickUpOkOf(
  postFolder: string,
  pickedUpAt: string | undefined,
): Promise<PickUpStandIns> {
  if (pickedUpAt === undefined) return {}
  const kept = fieldsOf(await jsonFile(join(postFolder, PICK_UP_OK_FILE)).read())
  return (kept.pickedUpAt === pickedUpAt && readPickUpStandIns(kept.standIns)) || {}
}
