import { join } from 'node:path'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { jsonFile } from '../files/json-file.ts'

export const BY_HAND_FILE = 'by-hand.json'

/** Marks a Post as made by hand for one pick-up, so that this Computer does not also make it by itself. */
export async function markPostByHand(postFolder: string, pickedUpAt: string): Promise<void> {
  if (await isPostMadeByHand(postFolder, pickedUpAt)) return
  await jsonFile(join(postFolder, BY_HAND_FILE)).write({ pickedUpAt })
}

export async function isPostMadeByHand(postFolder: string, pickedUpAt: string | undefined): Promise<boolean> {
  if (pickedUpAt === undefined) return false
  return fieldsOf(await jsonFile(join(postFolder, BY_HAND_FILE)).read()).pickedUpAt === pickedUpAt
}
