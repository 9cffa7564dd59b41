/*
 * Keeps copies of a Page's Assets in one folder per Page and gives a making job their paths.
 * `prepare` reads the Library, makes sure of one copy after another, and then notes their use and
 * clears old ones. Callers who need the same file share one download through a map keyed by its
 * path, and it is aborted when the last of them leaves. Bytes arrive in a `.part` file beside the
 * copy and are moved into place once whole.
 */
import { mkdir, stat } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import type { LibraryAsset } from '@vellora/records/library/library.ts'
import { cacheFileName } from '@vellora/records/library/library-cache.ts'
import type { PipelineLink } from '@vellora/records/library/library-use.ts'
import { assetsForPipeline, musicFolderOf } from '@vellora/records/library/pipeline-assets.ts'
import { hasCode } from '../base/error-code.ts'
import { createSerialQueue, type SerialQueue } from '../base/serial-queue.ts'
import { discard } from '../files/move-and-remove.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import {
  type AssetDownloadDeps,
  DEFAULT_STALL_MS,
  diskFailure,
  fetchInto,
  freeBytesOn,
  InterruptedDownload,
  moveIntoPlace,
  resumeNoteOf,
} from './asset-download.ts'
import { noteAndClear } from './last-use-notes.ts'
import type { LibrarySource } from './library-source.ts'

/** An Asset with the path of its whole copy on this Computer. */
export type CachedAsset = { readonly asset: LibraryAsset; readonly file: string }
export type MusicTrack = { readonly id: string; readonly name: string; readonly file: string }

export type PreparedAssets = {
  /** In the Library's order. */
  readonly assets: readonly CachedAsset[]
  /** There when the links name the Page's Music Folder. */
  readonly musicTracks?: readonly MusicTrack[]
}

/** This Computer's copies of a Page's Library, for one making job. */
export type LibraryCache = {
  /** Downloads what the links name, and always the Brand folder, unless it is here already. */
  readonly prepare: (
    pageId: string,
    linked: readonly PipelineLink[],
    signal?: AbortSignal,
  ) => Promise<PreparedAssets>
}

/**
 * Only `root` and `source` must be given; the rest falls back to defaults, and tests replace what
 * they need.
 */
export type LibraryCacheDeps = Partial<Omit<AssetDownloadDeps, 'source'>> & {
  readonly root: string
  readonly source: LibrarySource
  readonly now?: () => number
}

/** One for all who wait for the same copy. */
type Download = {
  readonly work: Promise<void>
  readonly stop: AbortController
  /**
   * Callers now in `waitFor`; at 0 an unsettled download is aborted.
   */
  waiting: number
  /**
   * Set before `work` settles, so the last caller to leave a finished download does not abort it.
   */
  settled: boolean
}

/**
 * Stands in for a caller without a signal, so the code below need not ask whether there is one.
 */
const NEVER = new AbortController().signal

export function createLibraryCache({
  root,
  source,
  now = Date.now,
  ...given
}: LibraryCacheDeps): LibraryCache {
  const deps: AssetDownloadDeps = {
    source,
    fetch: given.fetch ?? globalThis.fetch,
    stallMs: given.stallMs ?? DEFAULT_STALL_MS,
    allowLoopback: given.allowLoopback ?? false,
    freeBytes: given.freeBytes ?? freeBytesOn,
  }
  // Keyed by the path of the finished copy, as `unmoved` is, so that `isBusy` can look a file up
  // in both.
  const downloading = new Map<string, Download>()
  /** Copies that are whole, but could not be put in their place. */
  const unmoved = new Set<string>()
  const noting = new Map<string, SerialQueue>()

  async function prepare(
    pageId: string,
    linked: readonly PipelineLink[],
    signal = NEVER,
  ): Promise<PreparedAssets> {
    // The id becomes the name of a folder, so it is checked before any path is built from it.
    if (!isRecordId(pageId)) throw new LibraryCacheError('That is not the id of a Page.', false)
    signal.throwIfAborted()
    const library = await source.contents(pageId)
    const folder = join(root, pageId)
    await mkdir(folder, { recursive: true }).catch((error: unknown) => {
      throw diskFailure(error, "make this Page's folder")
    })
    const assets: CachedAsset[] = []
    // Copies are made one at a time. If one fails, the whole call rejects, but those already in
    // place stay and are found by the next call.
    for (const asset of assetsForPipeline(library, linked)) {
      assets.push({ asset, file: await ensureCopy(pageId, asset, signal) })
    }
    await noteUse(pageId, assets, library.assets)
    const music = musicFolderOf(library.folders, linked)
    const tracks = assets.filter(({ asset }) => asset.folderId === music?.id)
    return {
      assets,
      ...(music && { musicTracks: tracks.map(({ asset: { id, name }, file }) => ({ id, name, file })) }),
    }
  }

  async function ensureCopy(pageId: string, asset: LibraryAsset, signal: AbortSignal): Promise<string> {
    const file = join(root, pageId, cacheFileName(asset))
    for (;;) {
      signal.throwIfAborted()
      const underWay = downloading.get(file)
      if (underWay?.stop.signal.aborted) {
        // An aborted download may still be busy with its `.part` file, so a new one must not begin
        // before it has ended. Its error belongs to those who left; the loop then looks again, as
        // another caller may have started the next one.
        await underWay.work.catch(() => {})
        continue
      }
      // Nothing is awaited between the lookup and this call, so two callers cannot both start the
      // same file.
      await waitFor(underWay ?? start(pageId, asset, file), signal)
      return file
    }
  }

  function start(pageId: string, asset: LibraryAsset, file: string): Download {
    const stop = new AbortController()
    // The callback runs only after `download` below is set, as promise callbacks wait for the
    // running code. It takes the entry out before `work` settles, so whoever awaited `work` no
    // longer finds the old one.
    const work = downloadCopy(pageId, asset, file, stop.signal).finally(() => {
      download.settled = true
      downloading.delete(file)
    })
    const download: Download = { work, stop, waiting: 0, settled: false }
    downloading.set(file, download)
    return download
  }

  async function downloadCopy(
    pageId: string,
    asset: LibraryAsset,
    file: string,
    stop: AbortSignal,
  ): Promise<void> {
    const { name, size } = asset
    const partial = `${file}.part`
    // A copy counts as whole when its size is the Asset's; its bytes are not read again.
    if ((await sizeIfFile(file, name)) === size) return
    // A whole `.part` file that could not be moved last time needs only the move. The mark is
    // taken off here and set again if the move fails once more.
    const isWaiting = unmoved.delete(file) && (await sizeIfFile(partial, name)) === size
    try {
      if (!isWaiting) await fetchInto(deps, { pageId, folder: dirname(file), asset, partial }, stop)
      await moveIntoPlace(partial, file, name, stop).catch((error: unknown) => {
        if (error instanceof LibraryCacheError && error.retryable) unmoved.add(file)
        throw error
      })
    } catch (error) {
      // The `.part` file and its resume note stay, so the next try can ask for the rest: after
      // 1500 of 2000 bytes, from byte 1500 on.
      if (error instanceof InterruptedDownload) throw error
      await discard(resumeNoteOf(partial))
      // After a move that may be tried again, the `.part` file is whole and is kept.
      if (!unmoved.has(file)) await removePartial(partial)
      throw error
    }
  }

  /** Best effort: whoever wants the copies gets them all the same. */
  async function noteUse(
    pageId: string,
    used: readonly CachedAsset[],
    listed: readonly LibraryAsset[],
  ): Promise<void> {
    const folder = join(root, pageId)
    // One queue per Page, so that two jobs do not change its notes and clear its folder at the
    // same time.
    const inTurn = noting.get(pageId) ?? createSerialQueue()
    noting.set(pageId, inTurn)
    const note = () =>
      noteAndClear({
        folder,
        used: used.map(({ asset }) => cacheFileName(asset)),
        listed: new Set(listed.map(cacheFileName)),
        // Asked while clearing, not before, so it also sees downloads that began while this note
        // waited its turn.
        isBusy: name => downloading.has(join(folder, name)) || unmoved.has(join(folder, name)),
        now: now(),
      })
    await inTurn(note).catch(() => {})
  }

  return { prepare }
}

/** Waits with all others for a download. When nobody waits any more, it stops. */
async function waitFor(download: Download, signal: AbortSignal): Promise<void> {
  // Counted before the first await, so a caller who leaves at the same moment cannot bring the
  // count to 0.
  download.waiting += 1
  try {
    await orAborted(download.work, signal)
  } finally {
    download.waiting -= 1
    if (download.waiting === 0 && !download.settled) download.stop.abort()
  }
}

function orAborted(work: Promise<void>, signal: AbortSignal): Promise<void> {
  // The first to settle wins. After an abort the work goes on for the others, and its later
  // failure is still handled here. The signal must not be aborted yet, which `ensureCopy` checks
  // just before.
  return new Promise((resolve, reject) => {
    const leave = () => reject(signal.reason)
    signal.addEventListener('abort', leave, { once: true })
    // Long-lived signals, `NEVER` above all, would otherwise gather a listener with each copy.
    work.then(resolve, reject).finally(() => signal.removeEventListener('abort', leave))
  })
}

async function sizeIfFile(path: string, name: string): Promise<number | undefined> {
  try {
    const found = await stat(path)
    // A folder at this path counts as no copy, just like a missing file.
    return found.isFile() ? found.size : undefined
  } catch (error) {
    if (hasCode(error, 'ENOENT')) return undefined
    throw diskFailure(error, sentence('look at its copy of {file}', { file: name }))
  }
}

async function removePartial(partial: string): Promise<void> {
  await discard(partial)
}
