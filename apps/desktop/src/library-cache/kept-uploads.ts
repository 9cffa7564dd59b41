import { fieldsOf, isNumber, isText, recordsIn } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { canResumeUpload } from '@vellora/records/library/upload.ts'
import { createSerialQueue } from '../base/serial-queue.ts'
import type { JsonFile } from '../files/json-file.ts'

/** An upload that has begun and can be picked up again. */
export type KeptUploadNote = {
  readonly pageId: string
  readonly file: string
  readonly size: number
  readonly mtimeMs: number
  readonly assetId: string
  readonly folderId: string
  readonly name: string
  readonly startedAt: string
  /** Only waits for its reservation to be withdrawn. */
  readonly givenUp?: true
}

export type KeptUploads = {
  readonly ofPage: (pageId: string) => Promise<readonly KeptUploadNote[]>
  readonly put: (note: KeptUploadNote) => Promise<void>
  readonly remove: (assetId: string) => Promise<void>
}

export function keptUploads(file: JsonFile, now: () => number = Date.now): KeptUploads {
  const inTurn = createSerialQueue()
  let notes: readonly KeptUploadNote[] | undefined

  async function resumable() {
    notes ??= recordsIn(fieldsOf(await file.read().catch(() => undefined)).uploads).flatMap(
      value => readNote(value) ?? [],
    )
    return notes.filter(({ startedAt }) => canResumeUpload(startedAt, now()))
  }

  function replace(assetId: string, ...added: readonly KeptUploadNote[]) {
    return inTurn(async () => {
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

function readNote(value: unknown): KeptUploadNote | undefined {
  const { pageId, file, size, mtimeMs, assetId, folderId, name, startedAt, givenUp } = fieldsOf(value)
  if (!isRecordId(pageId) || !isRecordId(assetId) || !isRecordId(folderId)) return undefined
  if (!isText(file) || !isText(name) || !isText(startedAt) || !isNumber(size) || !isNumber(mtimeMs))
    return undefined
  return {
    pageId,
    file,
    size,
    mtimeMs,
    assetId,
    folderId,
    name,
    startedAt,
    ...(givenUp === true && { givenUp }),
  }
}
