/*
 * Remembers unfinished uploads in a JSON file, so that they can be found again by Page. The file
 * is read on first use; after that the list in memory is what counts, and each change writes it
 * out whole. Reads and changes share one serial queue, so no change works from an outdated list.
 */
import { fieldsOf, isNumber, isText, recordsIn } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { oneOf, optional, type Read, readerOf } from '@vellora/records/core/shape.ts'
import { canResumeUpload } from '@vellora/records/library/upload.ts'
import { createSerialQueue } from '../base/serial-queue.ts'
import type { JsonFile } from '../files/json-file.ts'

/** An upload that has begun and can be picked up again. */
const readNote = readerOf({
  pageId: isRecordId,
  file: isText,
  size: isNumber,
  mtimeMs: isNumber,
  assetId: isRecordId,
  folderId: isRecordId,
  name: isText,
  startedAt: isText,
  /** Only waits for its reservation to be withdrawn. */
  givenUp: optional(oneOf([true])),
})
export type KeptUploadNote = Read<typeof readNote>

export type KeptUploads = {
  readonly ofPage: (pageId: string) => Promise<readonly KeptUploadNote[]>
  readonly put: (note: KeptUploadNote) => Promise<void>
  readonly remove: (assetId: string) => Promise<void>
}

export function keptUploads(file: JsonFile, now: () => number = Date.now): KeptUploads {
  const inTurn = createSerialQueue()
  let notes: readonly KeptUploadNote[] | undefined

  async function resumable() {
    // A file that cannot be read counts as an empty list, and a note of the wrong shape is skipped
    // without losing the others.
    notes ??= recordsIn(fieldsOf(await file.read().catch(() => undefined)).uploads).flatMap(
      value => readNote(value) ?? [],
    )
    // Checked at each call, because a note can expire while the program runs. Expired ones leave
    // the file with the next change.
    return notes.filter(({ startedAt }) => canResumeUpload(startedAt, now()))
  }

  function replace(assetId: string, ...added: readonly KeptUploadNote[]) {
    return inTurn(async () => {
      // Filtering by `assetId` first keeps one note per Asset: `put` replaces an earlier note, and
      // `remove` adds nothing back.
      notes = [...(await resumable()).filter(note => note.assetId !== assetId), ...added]
      // The notes in memory stay right, and the next change writes them again.
      await file.write({ uploads: notes }).catch(() => {})
    })
  }

  return {
    ofPage: async pageId => (await inTurn(resumable)).filter(note => note.pageId === pageId),
    put: note => replace(note.assetId, note),
    remove: assetId => replace(assetId),
  }
}
