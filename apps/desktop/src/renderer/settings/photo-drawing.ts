import { pictureType } from '@vellora/records/core/picture-type.ts'
import {
  checkStoredPhoto,
  type PhotoProblem,
  USER_PHOTO_FILE_MAX_BYTES,
  USER_PHOTO_MIME,
  USER_PHOTO_PICTURE_MAX_SIDE,
  USER_PHOTO_PICTURE_MIN_SIDE,
} from '@vellora/records/people/user-photo.ts'
import { CIRCLE, cropPhoto, FRAME, type Placement } from './photo-crop.ts'

const STORED_SIDE = 512
const UNREADABLE: PhotoProblem = { rule: 'unreadable' }

export async function photoFileProblem(file: File): Promise<PhotoProblem | undefined> {
  if (file.size === 0) return { rule: 'empty' }
  const start = await file
    .slice(0, 16)
    .arrayBuffer()
    .catch(() => undefined)
  if (!start) return UNREADABLE
  if (!pictureType(new Uint8Array(start))) return { rule: 'type' }
  const limit = USER_PHOTO_FILE_MAX_BYTES
  return file.size > limit ? { rule: 'too_large', bytes: file.size, limit } : undefined
}

/** The caller closes the picture. */
export async function decodePhoto(file: File): Promise<ImageBitmap | PhotoProblem> {
  const photo = await createImageBitmap(file).catch(() => undefined)
  if (!photo) return UNREADABLE
  const { width, height } = photo
  const isSmall = Math.min(width, height) < USER_PHOTO_PICTURE_MIN_SIDE
  if (!isSmall && Math.max(width, height) <= USER_PHOTO_PICTURE_MAX_SIDE) return photo
  photo.close()
  return { rule: isSmall ? 'too_small' : 'too_big_picture', width, height }
}

export function drawPhotoPreview(canvas: HTMLCanvasElement, photo: ImageBitmap, placement: Placement): void {
  const ratio = window.devicePixelRatio || 1
  // Setting the size clears the canvas.
  canvas.width = Math.round(FRAME.width * ratio)
  canvas.height = Math.round(FRAME.height * ratio)
  const context = canvas.getContext('2d')
  if (!context) return
  const { left, top, side } = cropPhoto(photo, placement)
  const scale = CIRCLE / side
  context.scale(ratio, ratio)
  context.imageSmoothingQuality = 'high'
  context.drawImage(
    photo,
    (FRAME.width - CIRCLE) / 2 - left * scale,
    (FRAME.height - CIRCLE) / 2 - top * scale,
    photo.width * scale,
    photo.height * scale,
  )
}

/** The square under the circle, as the PNG that is stored. */
export async function exportPhoto(
  photo: ImageBitmap,
  placement: Placement,
): Promise<Uint8Array | PhotoProblem> {
  const canvas = Object.assign(document.createElement('canvas'), { width: STORED_SIDE, height: STORED_SIDE })
  const context = canvas.getContext('2d')
  if (!context) return UNREADABLE
  const { left, top, side } = cropPhoto(photo, placement)
  context.imageSmoothingQuality = 'high'
  context.drawImage(photo, left, top, side, side, 0, 0, STORED_SIDE, STORED_SIDE)
  const blob = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, USER_PHOTO_MIME.png))
  if (!blob) return UNREADABLE
  const png = new Uint8Array(await blob.arrayBuffer())
  const stored = checkStoredPhoto(png)
  return stored.ok ? png : (stored.problems[0] ?? UNREADABLE)
}
