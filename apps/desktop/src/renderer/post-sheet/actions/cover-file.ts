import { type ReadResult, unreadable } from '@vellora/records/core/parsed.ts'
import { checkCoverPicture, coverPictureProblemText } from '@vellora/records/posts/cover/cover-change.ts'
import {
  drawnOnWhite,
  jpegOf,
  PICTURE_FILE_MAX_BYTES,
  unreadablePicture,
} from '../pictures/prepare-picture.ts'

const JPEG_QUALITY = 0.9

/** The JPEG to send for a picked picture. */
export async function readCoverFile(file: File): Promise<ReadResult<Uint8Array>> {
  if (file.size > PICTURE_FILE_MAX_BYTES) return unreadable(coverPictureProblemText('too_large'))
  const picked = new Uint8Array(await file.arrayBuffer().catch(() => new ArrayBuffer(0)))
  const kind = checkCoverPicture(picked, PICTURE_FILE_MAX_BYTES)
  if (!kind.ok) return unreadable(coverPictureProblemText(kind.rule))
  const bytes = kind.value === 'image/png' ? await pngAsJpeg(file).catch(() => undefined) : picked
  if (!bytes) return unreadablePicture()
  const checked = checkCoverPicture(bytes)
  return checked.ok ? { ok: true, value: bytes } : unreadable(coverPictureProblemText(checked.rule))
}

async function pngAsJpeg(file: File): Promise<Uint8Array | undefined> {
  const canvas = await drawnOnWhite(file)
  return canvas && jpegOf(canvas, JPEG_QUALITY)
}
