import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { createSerialQueue } from '../base/serial-queue.ts'
import { writeWhole } from '../files/write-atomically.ts'

export const THUMBNAIL_MAX_BYTES = 512 * 1024

/** The small pictures that the window drew of Assets. Neither operation throws. */
export type ThumbnailStore = {
  /** A `data:` address. */
  readonly read: (pageId: unknown, assetId: unknown) => Promise<string | null>
  readonly keep: (pageId: unknown, assetId: unknown, picture: unknown) => Promise<boolean>
}

export function thumbnailStore(folder: string): ThumbnailStore {
  const inTurn = createSerialQueue()
  const pathOf = (pageId: unknown, assetId: unknown) =>
    isRecordId(pageId) && isRecordId(assetId) ? join(folder, pageId, assetId) : undefined

  return {
    async read(pageId, assetId) {
      const path = pathOf(pageId, assetId)
      const picture = path === undefined ? undefined : await readFile(path).catch(() => undefined)
      const type = picture && thumbnailType(picture)
      return picture && type ? `data:${type};base64,${picture.toString('base64')}` : null
    },
    async keep(pageId, assetId, picture) {
      const path = pathOf(pageId, assetId)
      if (!path || !(picture instanceof Uint8Array)) return false
      if (picture.length > THUMBNAIL_MAX_BYTES || !thumbnailType(picture)) return false
      return inTurn(() => writeWhole(path, picture)).then(
        () => true,
        () => false,
      )
    },
  }
}

function thumbnailType(picture: Uint8Array): 'image/webp' | 'image/jpeg' | undefined {
  const head = Buffer.from(picture.subarray(0, 13)).toString('latin1')
  if (/^RIFF.{4}WEBP./s.test(head)) return 'image/webp'
  return /^\xff\xd8\xff./s.test(head) ? 'image/jpeg' : undefined
}
