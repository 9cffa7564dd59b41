/*
 * Turns a file chosen as a logo into a square PNG, or into the problem that prevents it. The cheap
 * checks on size and type come first, then the picture is decoded, and last it is cropped to its
 * middle and drawn on a canvas. Bitmaps and SVGs take different ways through decoding and the size
 * rules.
 */
import { clamp } from '@vellora/records/core/clamp.ts'
import { pictureType } from '@vellora/records/core/picture-type.ts'
import {
  checkStoredLogo,
  type LogoProblem,
  PAGE_LOGO_FILE_MAX_BYTES,
  PAGE_LOGO_MIME,
  PAGE_LOGO_PICTURE_MAX_SIDE,
  PAGE_LOGO_SIDE_MAX,
  PAGE_LOGO_SIDE_MIN,
} from '@vellora/records/people/page-logo.ts'
import { svgSize } from '../../logic/page-settings.ts'

export type PreparedLogo =
  | { readonly ok: true; readonly png: Uint8Array<ArrayBuffer> }
  | { readonly ok: false; readonly problem: LogoProblem }

type LogoPicture = {
  readonly image: ImageBitmap | HTMLImageElement
  readonly width: number
  readonly height: number
}

/** The `accept` of a file input for a logo. */
export const LOGO_FILE_TYPES = Object.values(PAGE_LOGO_MIME).join(',')

const UNREADABLE: PreparedLogo = { ok: false, problem: { rule: 'unreadable' } }

/** Turns a chosen picture into the square PNG that is stored as a Page's logo. */
export async function preparePageLogo(file: File): Promise<PreparedLogo> {
  // Whatever throws on the way, such as a broken picture, becomes `unreadable`, so callers get an
  // answer and no rejection.
  try {
    const problem = await fileProblem(file)
    if (problem) return { ok: false, problem }
    const picture = await readLogoPicture(file)
    try {
      // The `await` matters: without it `finally` would close the bitmap before the drawing is
      // done.
      return await squarePng(picture)
    } finally {
      if (picture.image instanceof ImageBitmap) picture.image.close()
    }
  } catch {
    return UNREADABLE
  }
}

/** The page's policy lets in no `blob:` pictures. */
export function pictureAddress(bytes: Uint8Array, type: string = PAGE_LOGO_MIME.png): string {
  // One character per byte, as `btoa` refuses codes above 255. Converting byte by byte also avoids
  // passing a whole file as arguments of one call.
  return `data:${type};base64,${btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''))}`
}

async function fileProblem(file: File): Promise<LogoProblem | undefined> {
  if (file.size === 0) return { rule: 'empty' }
  const start = new Uint8Array(await file.slice(0, 16).arrayBuffer())
  // Other pictures are known by their first bytes, whatever type the file claims; an SVG is text
  // and goes by its claimed type.
  if (!pictureType(start) && file.type !== PAGE_LOGO_MIME.svg) return { rule: 'type' }
  const limit = PAGE_LOGO_FILE_MAX_BYTES
  return file.size > limit ? { rule: 'too_large', bytes: file.size, limit } : undefined
}

/** Rejects for a file that cannot be opened. */
async function readLogoPicture(file: File): Promise<LogoPicture> {
  if (file.type !== PAGE_LOGO_MIME.svg) {
    const image = await createImageBitmap(file)
    return { image, width: image.width, height: image.height }
  }
  const bytes = new Uint8Array(await file.arrayBuffer())
  const image = new Image()
  image.src = pictureAddress(bytes, PAGE_LOGO_MIME.svg)
  await image.decode()
  const drawn = { width: image.naturalWidth, height: image.naturalHeight }
  // The size found in the SVG's own text goes before the one the browser reports.
  return { image, ...(svgSize(new TextDecoder().decode(bytes)) ?? drawn) }
}

async function squarePng({ image, width, height }: LogoPicture): Promise<PreparedLogo> {
  const shortSide = Math.min(width, height)
  // Written as a negation so that `NaN` is refused along with 0.
  if (!(shortSide > 0)) return UNREADABLE
  // An SVG is sharp at any size, so only its proportions count.
  const isBitmap = image instanceof ImageBitmap
  if (isBitmap && shortSide < PAGE_LOGO_SIDE_MIN) {
    return { ok: false, problem: { rule: 'too_small', width, height } }
  }
  if (isBitmap && Math.max(width, height) > PAGE_LOGO_PICTURE_MAX_SIDE) {
    return { ok: false, problem: { rule: 'too_big_picture', width, height } }
  }
  // A bitmap keeps its short side up to the maximum, so it is not enlarged; an SVG always gets the
  // maximum.
  const side = isBitmap ? clamp(shortSide, PAGE_LOGO_SIDE_MIN, PAGE_LOGO_SIDE_MAX) : PAGE_LOGO_SIDE_MAX
  const canvas = Object.assign(document.createElement('canvas'), { width: side, height: side })
  const context = canvas.getContext('2d')
  if (!context) return UNREADABLE
  // The short side fills the square and the long side sticks out equally at both ends. With a
  // `side` of 100, a picture of 400 by 200 is drawn 200 by 100 from x = -50.
  const [drawnWidth, drawnHeight] = [(width * side) / shortSide, (height * side) / shortSide]
  context.imageSmoothingQuality = 'high'
  context.drawImage(image, (side - drawnWidth) / 2, (side - drawnHeight) / 2, drawnWidth, drawnHeight)
  const blob = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, PAGE_LOGO_MIME.png))
  if (!blob) return UNREADABLE
  const png = new Uint8Array(await blob.arrayBuffer())
  // The encoded PNG has to pass the rules for stored logos too; of several problems the first is
  // reported.
  const stored = checkStoredLogo(png)
  return stored.ok ? { ok: true, png } : { ok: false, problem: stored.problems[0] ?? { rule: 'unreadable' } }
}
