/*
 * Sends one file to the storage part by part and then has the online service finish the Asset. A
 * resumed upload first adopts the stored parts that match the file; after that, sending and
 * finishing alternate until the finish is accepted or cannot be mended. The sender holds the
 * receipts, the current links and the byte count for the whole run. Requests go through one retry
 * loop, which gives up on failures that the same reservation cannot survive.
 */
import { type FileHandle, open } from 'node:fs/promises'
import { sentence } from '@vellora/records/core/sentence.ts'
import { heldPartIsSame, partsToCompare } from '@vellora/records/library/upload.ts'
import { hasCode } from '../base/error-code.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import { heldParts, md5Of, STORAGE } from './held-parts.ts'
import { type PlacedPart, partReader, placeParts } from './part-reader.ts'
import { sendPart } from './send-part.ts'
import type { AssetLinks, MeasuredUpload, UploadCalls } from './upload-calls.ts'

export type SendAssetDeps = {
  readonly calls: UploadCalls
  readonly fetch: typeof fetch
  readonly partTimeoutMs: number
  /** The wait before each further try of a part, a list of parts or a finish call. */
  readonly waitsMs: readonly number[]
  /** Ends early when the signal aborts. */
  readonly wait: (ms: number, signal: AbortSignal) => Promise<void>
}

export type Reservation = {
  readonly assetId: string
  readonly links: AssetLinks
  readonly isResumed: boolean
}

/** How often a finish call may find parts missing and have them sent again. */
const FINISH_ROUNDS = 2
const DESTINATION = { to: 'to the Library', storage: STORAGE }

/** The reserved Asset can no longer be completed: only a new upload of the file can help. */
class StartOverError extends LibraryCacheError {}

/** Whether the same reservation may still be completed later. */
export function isResumable(error: unknown): boolean {
  // `retryable` alone is not enough: a `StartOverError` is retryable too, but only with a new
  // reservation.
  return error instanceof LibraryCacheError && error.retryable && !(error instanceof StartOverError)
}

export function unreadableFile(name: string, error: unknown): LibraryCacheError {
  if (hasCode(error, 'ENOENT')) {
    return new LibraryCacheError(
      sentence('{file} is not where it was any more, so it could not be added to the Library.', {
        file: name,
      }),
      false,
    )
  }
  return new LibraryCacheError(
    sentence('Vellora could not read {file} to add it to the Library: {detail}', {
      file: name,
      detail: describeFailure(error),
    }),
    false,
  )
}

/** Sends the parts that the storage lacks, and finishes the Asset. */
export async function sendAndFinish(
  deps: SendAssetDeps,
  upload: MeasuredUpload,
  reservation: Reservation,
): Promise<void> {
  // One handle serves the reads and the later check, so both look at the same open file.
  const file = await open(upload.file).catch((error: unknown) => {
    throw unreadableFile(upload.name, error)
  })
  try {
    const sender = partSender(deps, upload, reservation, file)
    // Must come before the first `sendMissing`, which would otherwise send the stored parts again.
    if (reservation.isResumed) await sender.adoptStored()
    // Rounds 0 and 1 can be mended and round 2 cannot, so parts are sent again at most twice.
    for (let round = 0; ; round++) {
      await sender.sendMissing()
      // Checked after the last read and before the finish call, so that a file changed during
      // sending is not finished as an Asset.
      await checkUnchanged(file, upload)
      const status = await patiently(deps, upload, () =>
        deps.calls.finish(upload, reservation.assetId, sender.receipts()),
      )
      if (status === 200) return
      // The order matters: the storage is asked for its list only after a 409 with rounds left.
      // When no part turns out lost, another round would change nothing.
      const canMend = status === 409 && round < FINISH_ROUNDS && (await sender.dropLost())
      if (!canMend) throw arrivedIncomplete(upload, status)
    }
  } finally {
    await file.close()
  }
}

function partSender(deps: SendAssetDeps, upload: MeasuredUpload, reservation: Reservation, file: FileHandle) {
  const { name, signal, onProgress } = upload
  const parts = placeParts(reservation.links.parts)
  // The parts share one buffer, so a part's bytes must be done with before the next read.
  const read = partReader(file, parts, () => fileChanged(upload))
  // Keyed by the objects in `parts` themselves; a copy of a part would not find its receipt.
  const etags = new Map<PlacedPart, string>()
  // Renewed links replace these, while `parts` keeps the offsets of the first split.
  let { links } = reservation
  let storedBytes = 0

  function accept(part: PlacedPart, etag: string) {
    etags.set(part, etag)
    storedBytes += part.size
    onProgress?.(storedBytes)
  }

  async function storedParts() {
    const { listUrl } = links
    // With no list to ask for, nothing is adopted, and `dropLost` takes every part as lost.
    if (listUrl === undefined) return []
    return partsToCompare(
      parts,
      await patiently(deps, upload, () => heldParts(deps.fetch, listUrl, { name, signal })),
    )
  }

  async function renewLinks() {
    const again = await deps.calls.linksAgain(upload, reservation.assetId)
    if (!again) throw arrivedIncomplete(upload, 404)
    const fresh = again.links.parts
    // Offsets and receipts belong to the first split. If 8 + 2 bytes became 5 + 5, part 2 would be
    // read from byte 8 instead of 5.
    const isSameSplit =
      fresh.length === parts.length && fresh.every(({ size }, at) => size === parts[at]?.size)
    if (!isSameSplit) throw arrivedIncomplete(upload, 200)
    links = again.links
  }

  async function send(part: PlacedPart) {
    // Read once, outside the retries, which then send the same bytes again.
    const bytes = await read(part)
    const options = { name, destination: DESTINATION, timeoutMs: deps.partTimeoutMs, signal }
    const { etag } = await patiently(deps, upload, async isRetry => {
      // Signed links may have ended during the wait, so each further try gets new ones. A failure
      // to renew counts as a failed try and waits its turn as well.
      if (isRetry) await renewLinks()
      // Part numbers run from 1 without gaps, as `readParts` checks, so part 3 has its link at
      // index 2.
      return sendPart(deps.fetch, links.parts[part.partNumber - 1] ?? part, bytes, options)
    })
    accept(part, etag)
  }

  return {
    receipts: () => parts.map(part => ({ partNumber: part.partNumber, etag: etags.get(part) ?? '' })),

    async adoptStored() {
      for (const { part, held } of await storedParts()) {
        signal?.throwIfAborted()
        // A part is adopted only if the file's own bytes, hashed again, match what the storage
        // holds; the others are left for `sendMissing`.
        if (heldPartIsSame(held, await md5Of(await read(part)))) accept(part, held.etag)
      }
    },

    async sendMissing() {
      for (const part of parts) {
        signal?.throwIfAborted()
        if (!etags.has(part)) await send(part)
      }
    },

    /** Forgets the receipts of parts that the storage does not have as they were sent; false when there are none. */
    async dropLost(): Promise<boolean> {
      const stored = new Map((await storedParts()).map(({ part, held }) => [part, held.etag]))
      // If parts 1 and 2 were sent and the storage lists only part 1 with the same etag, part 2 is
      // lost: its size leaves the count, and the next `sendMissing` sends it alone.
      const lost = parts.filter(part => stored.get(part) !== etags.get(part))
      for (const part of lost) {
        etags.delete(part)
        storedBytes -= part.size
      }
      if (lost.length > 0) onProgress?.(storedBytes)
      return lost.length > 0
    },
  }
}

async function patiently<Result>(
  { waitsMs, wait }: SendAssetDeps,
  { signal = new AbortController().signal, onWaiting }: MeasuredUpload,
  work: (isRetry: boolean) => Promise<Result>,
): Promise<Result> {
  // Waits of 2000 and 5000 allow three tries; the third failure finds no wait and is thrown.
  for (let tries = 0; ; tries++) {
    try {
      const result = await work(tries > 0)
      if (tries > 0) onWaiting?.(false)
      return result
    } catch (error) {
      // An abort often surfaces as a failed request. The signal's own reason goes first, so that
      // it is not taken for a lost connection.
      signal.throwIfAborted()
      const waitMs = waitsMs[tries]
      if (waitMs === undefined || !isResumable(error)) throw error
      onWaiting?.(true)
      await wait(waitMs, signal)
      // `wait` ends early on an abort, and without this check another try would begin.
      signal.throwIfAborted()
    }
  }
}

/** A file that was rewritten or grew meanwhile would arrive as a mixture, or cut off. */
async function checkUnchanged(file: FileHandle, upload: MeasuredUpload): Promise<void> {
  const { size, mtimeMs } = await file.stat()
  if (size !== upload.size || mtimeMs !== upload.mtimeMs) throw fileChanged(upload)
}

function fileChanged({ name }: MeasuredUpload): StartOverError {
  return new StartOverError(
    sentence('The file "{name}" changed while Vellora was reading it to add it to the Library.', { name }),
    true,
  )
}

function arrivedIncomplete({ name }: MeasuredUpload, status: number): StartOverError {
  const form = 'The Library did not take {file} whole. Vellora will send it again.'
  return new StartOverError(sentence(form, { file: name }), true, {
    detail: `the online service answered ${status} when Vellora finished adding ${name}`,
  })
}
