/*
 * Uploads files into a Page's Library and lets a later call carry on an upload that broke off.
 * Each upload is measured first, then gets a reservation, either picked up from a kept note or
 * newly made, and the parts are sent and finished against it. The note lives as long as the
 * reservation may still be completed or its withdrawal has yet to succeed. The `sending` set,
 * shared by the calls of one instance, keeps two uploads off the same note.
 */
import { stat } from 'node:fs/promises'
import { systemClock } from '../base/clock.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import type { KeptUploadNote, KeptUploads } from './kept-uploads.ts'
import type { AllowedLoopback } from './part-links.ts'
import {
  isResumable,
  type Reservation,
  type SendAssetDeps,
  sendAndFinish,
  unreadableFile,
} from './send-asset.ts'
import { DEFAULT_PART_TIMEOUT_MS } from './send-part.ts'
import { type AssetUpload, type MeasuredUpload, type UploadCalls, uploadCalls } from './upload-calls.ts'

/** Rides out some 13 minutes without a connection. */
export const DROP_WAITS_MS = [2000, 5000, 15_000, 30_000, 60_000, 120_000, 240_000, 300_000]

export type LibraryUploadDeps = SourceDependencies &
  Partial<Omit<SendAssetDeps, 'calls'>> & {
    readonly allowLoopback?: AllowedLoopback
    /** Without it no upload is resumed. */
    readonly kept?: KeptUploads
  }

export type LibraryUpload = {
  readonly makeFolder: UploadCalls['makeFolder']
  readonly uploadAsset: (upload: AssetUpload) => Promise<{ readonly assetId: string }>
}

type NotedReservation = Reservation & { readonly note?: KeptUploadNote }

export function onlineLibraryUpload(deps: LibraryUploadDeps): LibraryUpload {
  // Without `waitsMs` a failed try is not repeated; a caller that wants to ride out a lost
  // connection passes waits such as `DROP_WAITS_MS`.
  const { kept, partTimeoutMs = DEFAULT_PART_TIMEOUT_MS, waitsMs = [], wait = systemClock.wait } = deps
  const calls = uploadCalls(deps, deps.allowLoopback ?? false)
  const sendDeps = { calls, fetch: deps.fetch ?? fetch, partTimeoutMs, waitsMs, wait }
  /** The files being sent with notes; a second upload of one of them runs without. */
  const sending = new Set<string>()

  async function uploadAsset(asked: AssetUpload) {
    const { size, mtimeMs } = await stat(asked.file).catch((error: unknown) => {
      throw unreadableFile(asked.name, error)
    })
    const upload = { ...asked, size, mtimeMs }
    const key = keyOf(upload)
    // No `await` may come between this check and `sending.add`, or two calls for the same file
    // could both go on with notes.
    if (!kept || sending.has(key))
      return complete(upload, { ...(await calls.reserve(upload)), isResumed: false })
    sending.add(key)
    try {
      return await complete(upload, (await pickUp(kept, upload)) ?? (await beginWithNote(kept, upload)))
    } finally {
      sending.delete(key)
    }
  }

  async function complete(upload: MeasuredUpload, reservation: NotedReservation) {
    const { assetId, note } = reservation
    try {
      await sendAndFinish(sendDeps, upload, reservation)
    } catch (error) {
      // Without a note nothing could resume the reservation, so it is withdrawn at once. With one,
      // it is withdrawn only after an abort or a failure that resuming cannot mend; otherwise the
      // note stays for the next upload of the file.
      if (!note) await calls.giveUp(upload.pageId, assetId)
      else if (upload.signal?.aborted || !isResumable(error)) await forget(note)
      throw error
    }
    if (note) await kept?.remove(assetId)
    return { assetId }
  }

  async function pickUp(notes: KeptUploads, upload: MeasuredUpload): Promise<NotedReservation | undefined> {
    const ofPage = await notes.ofPage(upload.pageId)
    // Parts already stored from a file whose size or time has changed would not fit the new bytes.
    const stale = ofPage.filter(
      note => note.givenUp || (note.file === upload.file && hasChanged(note, upload)),
    )
    for (const note of stale) await forget(note)
    const found = ofPage.find(note => note.file === upload.file && !stale.includes(note))
    if (!found) return undefined
    const again = await calls.linksAgain(upload, found.assetId, 'refile')
    // The reservation is gone already, so only the note is left to remove.
    if (!again) {
      await notes.remove(found.assetId)
      return undefined
    }
    // Without `filedIn` the spread adds nothing and the noted place stands. If that is not the
    // place asked for, the upload starts over.
    const note = { ...found, ...again.filedIn }
    if (note.folderId !== upload.folderId || note.name !== upload.name.trim()) {
      await forget(found)
      return undefined
    }
    if (note.folderId !== found.folderId || note.name !== found.name) await notes.put(note)
    return { assetId: note.assetId, links: again.links, isResumed: true, note }
  }

  async function beginWithNote(notes: KeptUploads, upload: MeasuredUpload): Promise<NotedReservation> {
    const { pageId, file, size, mtimeMs, folderId, name } = upload
    // Runs when the Library is full: withdraws the Page's reservations that are not being sent
    // now, and has `reserve` ask again if there were some.
    const { assetId, links } = await calls.reserve(upload, async () => {
      const idle = (await notes.ofPage(pageId)).filter(note => !sending.has(keyOf(note)))
      for (const note of idle) await forget(note)
      return idle.length > 0
    })
    // With a single part there is no partial progress worth a note, so a failure withdraws the
    // reservation.
    if (links.parts.length === 1) return { assetId, links, isResumed: false }
    const startedAt = new Date().toISOString()
    const note = { pageId, file, size, mtimeMs, assetId, folderId, name: name.trim(), startedAt }
    // Written before the first byte is sent, so that an upload cut short can be found again.
    await notes.put(note)
    return { assetId, links, isResumed: false, note }
  }

  /** When the withdrawal fails, the Page's next upload tries it again. */
  async function forget(note: KeptUploadNote) {
    if (await calls.giveUp(note.pageId, note.assetId)) await kept?.remove(note.assetId)
    else await kept?.put({ ...note, givenUp: true })
  }

  return { makeFolder: calls.makeFolder, uploadAsset }
}

function keyOf({ pageId, file }: Pick<AssetUpload, 'pageId' | 'file'>): string {
  return `${pageId}\n${file}`
}

function hasChanged(note: KeptUploadNote, { size, mtimeMs }: MeasuredUpload): boolean {
  return note.size !== size || note.mtimeMs !== mtimeMs
}
