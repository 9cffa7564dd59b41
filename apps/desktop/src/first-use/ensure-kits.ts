/*
 * Fetches and unpacks the kits that are not yet ready under a root folder, one after the other. It
 * refuses unfit kits, looks at the free room, then locks, downloads, unpacks and notes each kit.
 * The options with their defaults filled in travel through these steps as one `download`, and one
 * progress counter spans all missing kits. A kit's ready note is removed before its files are
 * fetched and written last, so an interrupted kit counts as missing next time.
 */
import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import { messageOf } from '../base/error-message.ts'
import { takeFolderLock } from '../files/folder-lock.ts'
import { remove } from '../files/move-and-remove.ts'
import { writeWhole } from '../files/write-atomically.ts'
import { type Fetching, failure, notEnoughRoom, recognisedFailure } from './download-failures.ts'
import { type FileDownload, fetchKitFile } from './fetch-kit-file.ts'
import { bytesFreeOn, sizeOf } from './file-facts.ts'
import {
  type FirstUseKit,
  kitBytes,
  kitFile,
  kitFolder,
  kitIsReady,
  kitProblems,
  missingKits,
  READY_NOTE,
  type ReadyNote,
  runsOnThisSystem,
} from './kit-records.ts'

export type KitProgress = {
  readonly kit: string
  /** Empty in the first and the last report. */
  readonly file: string
  readonly doneBytes: number
  readonly totalBytes: number
  /** Missing when no size is known. */
  readonly percent?: number
}

export type EnsureKitsOptions = {
  readonly root: string
  /** What is being fetched, as sentences name it: "the voice". */
  readonly what: string
  readonly signal: AbortSignal
  readonly fetch?: typeof globalThis.fetch | undefined
  readonly log?: ((line: string) => void) | undefined
  readonly stallMs?: number | undefined
  /** The free room on the drive of a folder, where it can be found out. */
  readonly bytesFree?: ((folder: string) => Promise<number | undefined>) | undefined
  readonly pollMs?: number | undefined
  readonly lockStaleMs?: number | undefined
  readonly afterLookingAtLock?: (() => Promise<void> | void) | undefined
  readonly onProgress?: ((progress: KitProgress) => void) | undefined
}

/**
 * How long a request may bring nothing new. Each chunk starts the time again, so a slow download
 * that keeps moving is not cut off.
 */
const DEFAULT_STALL_MS = 2 * 60_000
const ROOM_MARGIN_BYTES = 64 * 1024 * 1024
const LOCK_FOLDER = '.lock'
const LOCK_STALE_MS = 30_000
const LOCK_POLL_MS = 500

type Download = EnsureKitsOptions & Fetching & Required<Pick<FileDownload, 'fetch' | 'log'>>

/** Makes kits ready under a root folder, fetching what is missing. Throws a `FirstUseDownloadError`. */
export async function ensureKits(kits: readonly FirstUseKit[], options: EnsureKitsOptions): Promise<void> {
  const { fetch = globalThis.fetch, log = () => {}, stallMs = DEFAULT_STALL_MS } = options
  // The defaults stand after the options, so that an explicit `undefined` does not override them.
  const download = { ...options, fetch, log, stallMs }
  // Looks at all kits, ready or not, before the disk is touched: ids, versions and file names
  // become paths.
  refuseUnsafe(kits, download)
  const missing = await missingKits(options.root, kits)
  const [first] = missing.kits
  // Nothing is reported when nothing is missing.
  if (!first) return
  await checkRoom(missing.kits, missing.totalBytes, download)
  const progress = createProgress(missing.totalBytes, options.onProgress)
  progress.update(first.id, '')
  // A failure stops the kits after it, but those already made ready keep their notes.
  for (const kit of missing.kits) {
    await makeReady(kit, download, progress).catch((error: unknown) => {
      throw recognisedFailure(error, download) ?? error
    })
  }
  progress.end(missing.kits.at(-1)?.id ?? first.id)
}

function refuseUnsafe(kits: readonly FirstUseKit[], download: Download): void {
  if (!kits.every(runsOnThisSystem)) {
    throw failure('other-system', download)
  }
  const problems = kits.flatMap(kitProblems)
  if (problems.length > 0) throw failure('not-pinned', download, new Error(problems.join(' ')))
}

async function checkRoom(
  kits: readonly FirstUseKit[],
  totalBytes: number,
  download: Download,
): Promise<void> {
  const { root, bytesFree = bytesFreeOn } = download
  const unpacked = kits.reduce((sum, { unpackedBytes = 0 }) => sum + unpackedBytes, 0)
  // For a kit of 12,765,862 bytes with no `unpackedBytes`, that is 12,765,862 + 0 + 67,108,864 =
  // 79,874,726 bytes.
  const needed = totalBytes + unpacked + ROOM_MARGIN_BYTES
  const free = await bytesFree(root)
  // Room that can't be told stops nothing.
  if (free !== undefined && free < needed) throw notEnoughRoom(download, needed, free)
}

/** One process works on a kit at a time; whoever waited for it finds it ready. */
async function makeReady(kit: FirstUseKit, download: Download, progress: Progress): Promise<void> {
  const { root, signal, log, pollMs = LOCK_POLL_MS, lockStaleMs = LOCK_STALE_MS } = download
  const folder = kitFolder(root, kit)
  await mkdir(folder, { recursive: true })
  const release = await takeFolderLock(join(folder, LOCK_FOLDER), {
    staleMs: lockStaleMs,
    pollMs,
    signal,
    ...(download.afterLookingAtLock && { afterLookingAtLock: download.afterLookingAtLock }),
  })
  try {
    // Asked again under the lock, as another process may have finished the kit since. Its bytes
    // still count, or the percent would lag behind.
    if (await kitIsReady(root, kit)) return progress.count(kitBytes(kit))
    // A note of an earlier time would call the kit ready before it is unpacked again.
    await remove(join(folder, READY_NOTE))
    for (const file of kit.files) {
      await fetchKitFile(file, kitFile(root, kit, file.name), {
        ...download,
        log: line => log(`First-use download of ${kit.id}/${file.name}: ${line}`),
        // A fresh start hands back bytes as a negative number. That lowers the sum silently, and
        // the next bytes to come report the lower percent.
        count(bytes) {
          progress.count(bytes)
          if (bytes > 0) progress.update(kit.id, file.name)
        },
      })
    }
    await unpack(kit, folder, download)
    // Last of all, since `kitIsReady` goes by the note and the files' sizes and can't see a
    // half-done unpacking.
    await writeWhole(join(folder, READY_NOTE), JSON.stringify(await readyNote(root, kit)))
  } finally {
    await release()
  }
}

async function unpack(kit: FirstUseKit, folder: string, download: Download): Promise<void> {
  const { signal, log } = download
  try {
    await kit.unpack?.(folder, { signal, log })
  } catch (error) {
    const recognised = recognisedFailure(error, download)
    // A stop, or an error that is already a recognised failure, is passed on. Of the rest, only
    // lack of room keeps its kind; all else becomes 'unpack'.
    if (recognised && (recognised === error || recognised.kind === 'stopped')) throw recognised
    log(`First-use download of ${kit.id}: setting it up failed: ${messageOf(error)}`)
    throw recognised?.kind === 'room' ? recognised : failure('unpack', download, error)
  }
}

async function readyNote(root: string, kit: FirstUseKit): Promise<ReadyNote> {
  const noted = kit.files.map(async ({ name, sha256 }) => {
    // Measured after unpacking, which may have deleted spent files. Those are noted with 0 bytes,
    // and `kitIsReady` skips their size.
    const bytes = (await sizeOf(kitFile(root, kit, name))) ?? 0
    return [name, { sha256, bytes }] as const
  })
  return { files: Object.fromEntries(await Promise.all(noted)) }
}

type Progress = ReturnType<typeof createProgress>

/** Counts what is there of all kits, and reports every whole percent. */
function createProgress(totalBytes: number, listener: (progress: KitProgress) => void = () => {}) {
  let doneBytes = 0
  let lastPercent: number | undefined

  function report(kit: string, file: string, percent: number) {
    lastPercent = percent
    try {
      listener({ kit, file, doneBytes, totalBytes, ...(totalBytes > 0 && { percent }) })
    } catch {
      // A listener's fault is none of the download's.
    }
  }

  return {
    count(bytes: number) {
      doneBytes += bytes
    },
    update(kit: string, file: string) {
      // Capped at 99, as unpacking still follows the last byte; 100 comes from `end` alone. With
      // no known size it stays 0, which is reported once.
      const percent = totalBytes > 0 ? Math.min(99, Math.floor((doneBytes / totalBytes) * 100)) : 0
      if (percent !== lastPercent) report(kit, file, percent)
    },
    end(kit: string) {
      // Bytes of files without a pinned size were counted too, so the sum may not match the total.
      doneBytes = totalBytes
      report(kit, '', 100)
    },
  }
}
