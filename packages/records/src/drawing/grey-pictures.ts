// Whole-number arithmetic throughout: the limits that plates are judged by were tuned on exactly these roundings.
import { clamp } from '../core/clamp.ts'
import { roundTo2 } from '../core/rounding.ts'
import { type ResampleFilter, resampleTaps, type Taps, weighed } from './resample.ts'

/** One byte a pixel, from black (0) to white (255), row after row. */
export type GreyPicture = { readonly width: number; readonly height: number; readonly pixels: Uint8Array }

/** A zone of a frame, and the shares of its pixels on edges at which it begins to be busy and is wholly so. */
export type BusyRules = {
  readonly width: number
  readonly height: number
  readonly zone: { readonly x: number; readonly y: number; readonly w: number; readonly h: number }
  readonly from: number
  readonly full: number
}

const BUSY_EDGE = 28
const BICUBIC_A = -0.5

const FILTERS = {
  bicubic: { support: 2, weight: bicubic },
  box: { support: 0.5, weight: x => (x > -0.5 && x <= 0.5 ? 1 : 0) },
} satisfies Readonly<Record<string, ResampleFilter>>

export function greyOf(rgb: Uint8Array, width: number, height: number): GreyPicture {
  const bytes = width * height * 3
  if (rgb.length !== bytes) {
    throw new Error(`The picture has ${rgb.length} bytes, not the ${bytes} of ${width}×${height} RGB.`)
  }
  return pictureOf(width, height, (x, y) => {
    const at = (y * width + x) * 3
    return ((rgb[at] ?? 0) * 19_595 + (rgb[at + 1] ?? 0) * 38_470 + (rgb[at + 2] ?? 0) * 7471 + 32_768) >> 16
  })
}

export function cropGrey(
  picture: GreyPicture,
  left: number,
  top: number,
  width: number,
  height: number,
): GreyPicture {
  if (left < 0 || top < 0 || left + width > picture.width || top + height > picture.height) {
    throw new Error('The crop is not inside the picture.')
  }
  const pixels = new Uint8Array(width * height)
  for (let y = 0; y < height; y++) {
    const start = (top + y) * picture.width + left
    pixels.set(picture.pixels.subarray(start, start + width), y * width)
  }
  return { width, height, pixels }
}

/** Across first, to whole bytes, and then down. */
export function resizeGrey(
  picture: GreyPicture,
  width: number,
  height: number,
  filter: keyof typeof FILTERS = 'bicubic',
): GreyPicture {
  return resizedDown(resizedAcross(picture, width, FILTERS[filter]), height, FILTERS[filter])
}

/** How much each pixel stands out from its eight neighbours. The border keeps its values. */
export function findEdges(picture: GreyPicture): GreyPicture {
  const { width, height } = picture
  const rowOfThree = (x: number, y: number) =>
    pixelAt(picture, x - 1, y) + pixelAt(picture, x, y) + pixelAt(picture, x + 1, y)
  return pictureOf(width, height, (x, y) => {
    const own = pixelAt(picture, x, y)
    if (x === 0 || y === 0 || x === width - 1 || y === height - 1) return own
    const neighbours = rowOfThree(x, y - 1) + rowOfThree(x, y) + rowOfThree(x, y + 1) - own
    return 8 * own - neighbours
  })
}

/** How busy a zone of a painting is, from 0 to 1. */
export function busyTop(painting: GreyPicture, { width, height, zone, from, full }: BusyRules): number {
  const cut = cropGrey(resizeGrey(painting, width, height), zone.x, zone.y, zone.w, zone.h)
  const { pixels } = findEdges(resizeGrey(cut, Math.trunc(zone.w / 4), Math.trunc(zone.h / 4)))
  const density = pixels.filter(edge => edge > BUSY_EDGE).length / pixels.length
  return roundTo2(clamp((density - from) / (full - from), 0, 1))
}

function resizedAcross(picture: GreyPicture, width: number, filter: ResampleFilter): GreyPicture {
  if (width === picture.width) return picture
  const taps = resampleTaps(picture.width, width, filter)
  return pictureOf(width, picture.height, (x, y) => weighedAt(picture.pixels, y * picture.width, 1, taps[x]))
}

function resizedDown(picture: GreyPicture, height: number, filter: ResampleFilter): GreyPicture {
  if (height === picture.height) return picture
  const taps = resampleTaps(picture.height, height, filter)
  return pictureOf(picture.width, height, (x, y) => weighedAt(picture.pixels, x, picture.width, taps[y]))
}

function weighedAt(pixels: Uint8Array, start: number, stride: number, taps: Taps | undefined): number {
  return taps ? weighed(pixels, start + taps.first * stride, stride, taps.weights) : 0
}

function bicubic(x: number): number {
  const d = Math.abs(x)
  if (d < 1) return ((BICUBIC_A + 2) * d - (BICUBIC_A + 3)) * d * d + 1
  return d < 2 ? (((d - 5) * d + 8) * d - 4) * BICUBIC_A : 0
}

function pictureOf(width: number, height: number, valueAt: (x: number, y: number) => number): GreyPicture {
  const pixels = new Uint8Array(width * height)
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) pixels[y * width + x] = clamp(valueAt(x, y), 0, 255)
  }
  return { width, height, pixels }
}

function pixelAt({ width, pixels }: GreyPicture, x: number, y: number): number {
  return pixels[y * width + x] ?? 0
}
