/*
 * Finds out which parts of an upload the storage already holds, and computes MD5 hashes for file
 * bytes. `heldParts` fetches a list and parses it, and turns failures into the Library's worded
 * errors unless the caller stopped the request. `md5Of` works in slices so that a large input does
 * not block the event loop.
 */
import { createHash } from 'node:crypto'
import { setImmediate as otherWork } from 'node:timers/promises'
import { asSentence, sentence, type Wording } from '@vellora/records/core/sentence.ts'
import { type HeldPart, readHeldParts } from '@vellora/records/library/upload.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { couldNotReach, storageAnswered } from '../session/failure-sentences.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'

const LIST_TIMEOUT_MS = 30_000
const HASH_SLICE_BYTES = 4 * 1024 * 1024
/** As sentences name it. */
export const STORAGE = "The Library's storage"

/** The parts of an upload that the storage has already. `name` is the file as sentences name it. */
export async function heldParts(
  fetch: typeof globalThis.fetch,
  listUrl: string,
  { name, signal }: { readonly name: Wording; readonly signal?: AbortSignal | undefined },
): Promise<readonly HeldPart[]> {
  const what = sentence('see how much of {file} is in the Library', { file: asSentence(name) })
  // Also limits reading the body, because the signal stays attached to the response.
  const timeout = AbortSignal.timeout(LIST_TIMEOUT_MS)
  try {
    const response = await fetch(listUrl, {
      redirect: 'error',
      signal: signal ? AbortSignal.any([signal, timeout]) : timeout,
    })
    const text = await response.text()
    if (response.status === 200) return readHeldParts(text)
    throw storageAnswered(STORAGE, response.status, what, true)
  } catch (error) {
    // The caller's own stop goes first; a timeout falls through and is reported as storage that
    // could not be reached.
    signal?.throwIfAborted()
    if (error instanceof LibraryCacheError) throw error
    throw couldNotReach(what, describeFailure(error), "the Library's storage")
  }
}

/** The MD5 in hex. Other work gets its turn in between. */
export async function md5Of(bytes: Uint8Array): Promise<string> {
  const hash = createHash('md5')
  for (let start = 0; start < bytes.length; start += HASH_SLICE_BYTES) {
    // `subarray` gives a view without copying and ends at the last byte: 10 MiB take slices of 4,
    // 4 and 2 MiB. Empty input skips the loop and gives the hash of nothing.
    hash.update(bytes.subarray(start, start + HASH_SLICE_BYTES))
    await otherWork()
  }
  return hash.digest('hex')
}
