/*
 * Downloads an Asset into a partial file and carries on from an earlier attempt where that can be
 * trusted to fit. `fetchInto` finds how many bytes count, checks the disk for the rest, asks for a
 * link, and streams the answer behind those bytes. A note beside the partial file holds the
 * resumable length: it is removed before writing and written again only when a transfer breaks
 * off. Once the file is whole, `moveIntoPlace` gives it its final name. Failures come out as
 * `LibraryCacheError`, while a stop by the caller keeps its own reason.
 */
import { open, stat, statfs, truncate } from 'node:fs/promises'
import { describeFileSize } from '@vellora/records/core/file-size.ts'
import { fieldsOf, isWholeBetween } from '@vellora/records/core/parsed.ts'
import {
  asSentence,
  englishText,
  type Sentence,
  type SentenceValues,
  sentence,
  type Wording,
} from '@vellora/records/core/sentence.ts'
import type { LibraryAsset } from '@vellora/records/library/library.ts'
import { hasCode, isFileLocked } from '../base/error-code.ts'
import { wordingOf } from '../base/worded-error.ts'
import { tryReadJson } from '../files/json-file.ts'
import { moveOver, remove } from '../files/move-and-remove.ts'
import { writeWhole } from '../files/write-atomically.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { couldNot, couldNotReach, storageAnswered, troubleOf } from '../session/failure-sentences.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import { secureAddress } from '../session/secure-address.ts'
import { STORAGE } from './held-parts.ts'
import type { LibrarySource } from './library-source.ts'
import type { AllowedLoopback } from './part-links.ts'

/** How long a download may receive nothing. */
export const DEFAULT_STALL_MS = 60_000

export type AssetDownloadDeps = {
  readonly source: Pick<LibrarySource, 'downloadLink'>
  readonly fetch: typeof globalThis.fetch
  readonly stallMs: number
  readonly allowLoopback: AllowedLoopback
  /** `undefined` when nobody can say. */
  readonly freeBytes: (folder: string) => Promise<number | undefined>
}

/** What is downloaded, and the file that grows with it. */
export type PartialCopy = {
  readonly pageId: string
  readonly folder: string
  readonly asset: Pick<LibraryAsset, 'id' | 'name' | 'size'>
  readonly partial: string
}

/** A download broke off, and the next one carries on from what is there of it. */
export class InterruptedDownload extends LibraryCacheError {}

/** Beside a partial copy: how much of it is surely on the disk. */
export function resumeNoteOf(partial: string): string {
  return `${partial}.at`
}

/** Fills a partial copy with an Asset's bytes, from where an earlier download left it. */
export async function fetchInto(
  deps: AssetDownloadDeps,
  copy: PartialCopy,
  stop: AbortSignal,
): Promise<void> {
  const { asset, pageId } = copy
  // Comes before the room check, because only the missing bytes need room.
  const have = await resumeFrom(copy)
  await checkRoom(deps, copy, have)
  const url = safeAddress(await deps.source.downloadLink(pageId, asset.id), asset.name, deps.allowLoopback)
  // Started after the link has arrived, so the time spent waiting for the link does not count as a
  // stall.
  const stall = stallTimer(deps.stallMs)
  try {
    // A redirect fails the request, since its target would not have passed `safeAddress`. With 400
    // bytes in hand the header is `bytes=400-`, which asks for everything from the 401st byte on.
    const response = await deps
      .fetch(url, {
        redirect: 'error',
        headers: have > 0 ? { range: `bytes=${have}-` } : {},
        signal: AbortSignal.any([stop, stall.signal]),
      })
      .catch((error: unknown) => {
        // Tells a stop by the caller from a lost connection; without this a cancelled download
        // would be reported as a network failure.
        stop.throwIfAborted()
        const stalled = stall.signal.aborted
        throw lostDownload(asset, error, { written: have, stalled, canCarryOn: have > 0 && !stalled })
      })
    // The answer's headers count as a sign of life, so the body gets the full waiting time again.
    stall.restart()
    const start = await startOf(response, asset, have)
    const body = await bodyOf(response, asset, asset.size - start)
    await writeBody(body, copy, start, { stall, stop })
  } finally {
    // Needed on every way out: it clears the timer and cancels an answer that a failed check left
    // unread.
    stall.end()
  }
}

/** Puts a whole partial copy in its place, and waits for a while when another program holds the file. */
export async function moveIntoPlace(
  partial: string,
  file: string,
  name: string,
  stop: AbortSignal,
): Promise<void> {
  await moveOver(partial, file, stop).catch((error: unknown) => {
    stop.throwIfAborted()
    throw diskFailure(error, sentence('move {file} into place', { file: name }))
  })
}

/** What this computer's disk would not do; `action` follows "could not". */
export function diskFailure(error: unknown, action: Wording): LibraryCacheError {
  // A full disk gets its own message and is not marked retryable, as space has to be freed first.
  // Other failures are retryable only when the file is locked.
  if (hasCode(error, 'ENOSPC')) {
    return new LibraryCacheError(
      "There is no room left on this computer's disk for Vellora's copies of the Library's files. Free some space, then try again.",
      false,
      {
        cause: error,
        tryAgainHelps: true,
        detail: `the disk was full when Vellora tried to ${englishText(action)}`,
      },
    )
  }
  return new LibraryCacheError(
    sentence('Vellora could not {what} in its Library folder on this computer: {problem}', {
      what: asSentence(action),
      problem: describeFailure(error),
    }),
    isFileLocked(error),
    { cause: error },
  )
}

/** How much room the disk of a folder has. */
export async function freeBytesOn(folder: string): Promise<number | undefined> {
  // Blocks open to ordinary users times the block size: 1,000 blocks of 4,096 bytes give
  // 4,096,000. A failed query gives `undefined`, which `checkRoom` lets pass.
  const disk = await statfs(folder).catch(() => undefined)
  return disk && disk.bavail * disk.bsize
}

/** How much of a partial copy counts: what its note says, if the file and the Asset bear it out. */
async function resumeFrom({ asset, partial }: PartialCopy): Promise<number> {
  const { have } = fieldsOf(await tryReadJson(resumeNoteOf(partial)))
  // For an Asset of 1,000 bytes, a note of 0 or 1,000 does not count, nor does a missing or
  // malformed one. The download then starts from the beginning.
  if (!isWholeBetween(have, 1, asset.size - 1)) return 0
  const copy = await stat(partial).catch(() => undefined)
  // The file may be longer than its note, because bytes can arrive on disk that were never
  // confirmed. A note of 400 beside 450 bytes gives 400; beside 300 bytes it gives 0.
  return copy?.isFile() && copy.size >= have ? have : 0
}

async function checkRoom(
  { freeBytes }: AssetDownloadDeps,
  { folder, asset: { name, size } }: PartialCopy,
  have: number,
): Promise<void> {
  const free = await freeBytes(folder)
  // With 400 of 1,000 bytes there, 600 free bytes are enough.
  if (free === undefined || free >= size - have) return
  throw new LibraryCacheError(
    sentence(
      "There is no room on this computer's disk for {file} ({room}): it has {has} free. Free some space, then try again.",
      { file: name, room: describeFileSize(size), has: describeFileSize(free) },
    ),
    false,
    { tryAgainHelps: true },
  )
}

function safeAddress(url: string, name: string, allowLoopback: AllowedLoopback): URL {
  try {
    return secureAddress(
      { name: asSentence('The online service') },
      sentence('link to {file}', { file: name }),
      url,
      allowLoopback,
    )
  } catch (error) {
    throw new LibraryCacheError(wordingOf(error), false, { cause: error })
  }
}

/** Where in the file an answer begins. A storage that knows no ranges sends the whole file again. */
async function startOf(
  response: Response,
  { name, size }: PartialCopy['asset'],
  have: number,
): Promise<number> {
  const { status, headers } = response
  if (have > 0 && status === 206) {
    // The range must match exactly, such as `bytes 400-999/1000` for 400 bytes held of 1,000.
    // Appending any other piece would produce a damaged file.
    if (headers.get('content-range') === `bytes ${have}-${size - 1}/${size}`) return have
    await response.body?.cancel()
    throw new LibraryCacheError(
      sentFile('{who} sent a piece of {file} that is not the rest of it.', name),
      true,
    )
  }
  // A plain success means the whole file is coming, even if a range was asked for, so writing
  // starts over at 0.
  if (response.ok) return 0
  await response.body?.cancel()
  throw storageAnswered(
    STORAGE,
    status,
    sentence('download {file}', { file: name }),
    troubleOf(status) === 'busy',
  )
}

async function bodyOf(
  { body, headers }: Response,
  { name, size }: PartialCopy['asset'],
  expected: number,
): Promise<ReadableStream<Uint8Array>> {
  const declared = headers.get('content-length')
  // `expected` is what is still missing, such as 600 after a start at 400. An answer without the
  // header passes, and `writeBody` counts the bytes itself.
  if (declared !== null && Number(declared) !== expected) {
    await body?.cancel()
    throw new LibraryCacheError(
      sentFile('{who} is sending {bytes} bytes for {file}, which the Library lists as {size}.', name, {
        bytes: declared,
        size,
      }),
      false,
    )
  }
  if (!body) throw new LibraryCacheError(sentFile('{who} sent no file for {file}.', name), true)
  return body
}

/** Writes what arrives behind the bytes that are there. One that breaks off leaves a note for the next download. */
async function writeBody(
  body: ReadableStream<Uint8Array>,
  { asset, partial }: PartialCopy,
  start: number,
  { stall, stop }: { readonly stall: StallTimer; readonly stop: AbortSignal },
): Promise<void> {
  const { name, size } = asset
  // Turns disk errors into `LibraryCacheError`, which is how the `catch` below tells them from a
  // connection that broke off.
  const onDisk = <Result>(work: Promise<Result>) =>
    work.catch((error: unknown) => {
      throw diskFailure(error, sentence('write {file}', { file: name }))
    })
  // Cuts off bytes beyond the confirmed length, since the file is opened for appending and new
  // data must begin exactly at `start`.
  if (start > 0) await onDisk(truncate(partial, start))
  // Removed before new bytes are written, so if the program ends midway, the next download finds
  // no note and starts from the beginning.
  await onDisk(remove(resumeNoteOf(partial)))
  const file = await onDisk(open(partial, start > 0 ? 'a' : 'w'))
  let written = start
  try {
    for await (const piece of body) {
      stall.restart()
      // Checked before writing, so the partial file never grows past the listed size.
      if (written + piece.length > size) {
        throw new LibraryCacheError(
          sentFile('{who} sent more than the {size} bytes the Library lists for {file}.', name, { size }),
          false,
        )
      }
      // On an open handle this writes from the current position, so each piece follows the one
      // before.
      await onDisk(file.writeFile(piece))
      written += piece.length
    }
    await onDisk(file.sync())
  } catch (error) {
    // A disk failure or an oversized answer leaves no note, so the next download begins again from
    // 0.
    if (error instanceof LibraryCacheError) throw error
    stop.throwIfAborted()
    // The sync comes before the note, because the note may only promise bytes that have reached
    // the disk. If either step fails, nothing is promised.
    const canCarryOn =
      written > 0 &&
      (await file.sync().then(
        () => noteHave(partial, written),
        () => false,
      ))
    throw lostDownload(asset, error, { written, stalled: stall.signal.aborted, canCarryOn })
  } finally {
    await file.close()
  }
  // Reached when the stream ended normally but too early. No note is written here, so these bytes
  // are not resumed.
  if (written < size) {
    throw new LibraryCacheError(
      sentFile('{who} sent {bytes} bytes of {file}, which the Library lists as {size}.', name, {
        bytes: written,
        size,
      }),
      true,
    )
  }
}

function noteHave(partial: string, have: number): Promise<boolean> {
  return writeWhole(resumeNoteOf(partial), JSON.stringify({ have })).then(
    () => true,
    () => false,
  )
}

function sentFile(form: string, file: string, numbers: SentenceValues = {}): Sentence {
  return sentence(form, { ...numbers, file, who: asSentence(STORAGE) })
}

function lostDownload(
  { name, size }: PartialCopy['asset'],
  error: unknown,
  lost: { readonly written: number; readonly stalled: boolean; readonly canCarryOn: boolean },
): LibraryCacheError {
  const { written, stalled, canCarryOn } = lost
  const detail = describeFailure(error)
  const download = sentence('download {file}', { file: name })
  // Nothing received and no stall means the storage was probably never reached, so the message
  // speaks of the connection and not of a broken-off download.
  if (!stalled && written === 0) return couldNotReach(download, detail, "the Library's storage")
  // The class tells the caller whether a later download can use what is there.
  const Lost = canCarryOn ? InterruptedDownload : LibraryCacheError
  return stalled
    ? new Lost(couldNot(download, "The Library's storage sent nothing for too long. Try again."), true)
    : new Lost(
        sentence(
          "Vellora could not finish downloading {file}: the connection to the Library's storage broke off after {done} of {size}. Check this computer's internet connection, then try again: the download carries on from where it stopped.",
          { file: name, done: describeFileSize(written), size: describeFileSize(size) },
        ),
        true,
        { detail },
      )
}

type StallTimer = {
  /** Aborts when nothing has arrived for too long, and at the end. */
  readonly signal: AbortSignal
  readonly restart: () => void
  /** Also cancels a response that was not read to its end. */
  readonly end: () => void
}

function stallTimer(stallMs: number): StallTimer {
  const request = new AbortController()
  const timer = setTimeout(() => request.abort(), stallMs)
  return {
    signal: request.signal,
    // Starts the same wait again on the existing timer.
    restart: () => timer.refresh(),
    end() {
      clearTimeout(timer)
      // This also sets `signal.aborted`, so whether a download stalled has to be read before `end`
      // is called.
      request.abort()
    },
  }
}
