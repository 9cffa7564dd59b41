import { createHash } from 'node:crypto'
import { join } from 'node:path'
import type { VersionWords } from '@vellora/records/checks/words/version-words.ts'
import { fieldsOf, isCount } from '@vellora/records/core/parsed.ts'
import { jsonFile, tryReadJson } from '../../../files/json-file.ts'
import { remove } from '../../../files/move-and-remove.ts'
import { sha256Of } from '../../../first-use/file-facts.ts'
import { SameAgain } from '../../../runner/step-failures.ts'
import type { PostToUpload } from './sending.ts'

/** Beside what the rounds of fixes keep: which Version was handed in last, and what it was made of. */
const HANDED_IN_FILE = 'rounds/handed-in.json'

/**
 * Ends a Redo whose Version would be the one from before, to the byte: whoever asked for a change would look for it in
 * vain. Answers what keeps in mind that this Version was handed in.
 */
export async function refuseSameAgain(
  postFolder: string,
  { version, redoNote, isTypedOver = false }: PostToUpload,
  files: readonly string[],
  words: VersionWords,
): Promise<() => Promise<void>> {
  const handedIn = join(postFolder, HANDED_IN_FILE)
  const madeOf = await fingerprint(files, words)
  const last = fieldsOf(await tryReadJson(handedIn))
  const isSame = isCount(last.version) && last.version < version && last.madeOf === madeOf
  // What people changed on a Version since may be just what was to go back.
  if (redoNote !== null && isSame && !isTypedOver) throw new SameAgain()
  // The Version is handed in by then: no trouble with this file takes that back.
  return () =>
    jsonFile(handedIn)
      .write({ version, madeOf })
      .catch(() => {})
}

/** For a Version whose pictures people changed since it was handed in. */
export function forgetHandedIn(postFolder: string): Promise<void> {
  return remove(join(postFolder, HANDED_IN_FILE))
}

async function fingerprint(files: readonly string[], words: VersionWords): Promise<string> {
  const made = await Promise.all(files.map(file => sha256Of(file)))
  return createHash('sha256')
    .update(JSON.stringify([made, words]))
    .digest('hex')
}
