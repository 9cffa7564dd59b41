import { clamp } from '../core/clamp.ts'
import { sumOf } from '../core/sums.ts'
import type { GreyPicture } from './grey-pictures.ts'

type Box = readonly [left: number, top: number, width: number, height: number]

/** How much a picture changes around a pixel that is not on its border. */
export function edgeAt(pixels: ArrayLike<number>, width: number, x: number, y: number): number {
  const at = y * width + x
  const across = (pixels[at + 1] ?? 0) - (pixels[at - 1] ?? 0)
  const down = (pixels[at + width] ?? 0) - (pixels[at - width] ?? 0)
  return Math.abs(across) + Math.abs(down)
}

/** The sum of each column's edges over some rows; `endRow` is not among them. */
export function columnEdges(
  { width, height, pixels }: GreyPicture,
  firstRow = 1,
  endRow = height,
): readonly number[] {
  return Array.from({ length: width }, (_, x) => {
    if (x === 0 || x === width - 1) return 0
    let sum = 0
    for (let y = Math.max(firstRow, 1); y < Math.min(endRow, height - 1); y++)
      sum += edgeAt(pixels, width, x, y)
    return sum
  })
}

/** A box's detail as a multiple of the whole picture's; 1 in a blank picture. */
export function boxBusy(picture: GreyPicture, [left, top, width, height]: Box): number {
  const whole = sumOf(columnEdges(picture)) / (picture.width * picture.height)
  if (whole === 0) return 1
  const columns = columnEdges(picture, Math.floor(top), Math.ceil(top + height))
  const inBox = sumOf(columns.slice(Math.max(Math.floor(left), 0), Math.ceil(left + width)))
  return inBox / Math.max(width * height, 1) / whole
}

/** The left column of the window of this width that holds the most detail; the leftmost of equals. */
export function busiestWindow(picture: GreyPicture, width: number): number {
  const columns = columnEdges(picture)
  const span = clamp(Math.round(width), 1, picture.width)
  const sums = Array.from({ length: picture.width - span + 1 }, (_, left) =>
    sumOf(columns.slice(left, left + span)),
  )
  return sums.indexOf(Math.max(...sums))
}
