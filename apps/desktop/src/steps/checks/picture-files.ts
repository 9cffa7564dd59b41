import { open } from 'node:fs/promises'
import type { FileFacts, PictureFileFacts } from '@vellora/records/checks/steps/picture-and-story-checks.ts'
import { JPEG_HEAD_BYTES, readJpegSize } from '@vellora/records/compositions/pictures/jpeg-size.ts'
import { sizeIfThere } from '../../files/file-size.ts'

/** A picture's size on disk and, if it is a JPEG, in pixels. Only the file's head is read. */
export async function readPictureFile(path: string): Promise<PictureFileFacts> {
  const bytes = await sizeIfThere(path)
  if (bytes === undefined) return { there: false }
  const file = await open(path)
  try {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(Math.min(bytes, JPEG_HEAD_BYTES)))
    return { there: true, bytes, jpeg: readJpegSize(buffer.subarray(0, bytesRead)) ?? null }
  } finally {
    await file.close()
  }
}

export async function readVideoFile(path: string): Promise<FileFacts> {
  const bytes = await sizeIfThere(path)
  return bytes === undefined ? { there: false } : { there: true, bytes }
}
