import { type GreyPicture, greyOf } from '@vellora/records/drawing/grey-pictures.ts'
import { cropColumns, type RgbPicture } from './picture-resize.ts'

/** A column whose luma spreads less than this is flat. */
const BAR_SPREAD = 6
/** Shares of the width: the least that the wider bar has, and the least that stays between the bars. */
const LEAST_BAR = 0.04
const LEAST_LEFT = 0.3

/** Cuts off the flat bars that a painter left at the sides. */
export function withoutBars(picture: RgbPicture): RgbPicture {
  const { width, height, rgb } = picture
  const spreads = columnSpreads(greyOf(rgb, width, height))
  const isPainted = (spread: number) => spread >= BAR_SPREAD
  const left = spreads.findIndex(isPainted)
  if (left < 0) return picture
  const right = width - 1 - spreads.findLastIndex(isPainted)
  const kept = width - left - right
  const hasBars = Math.max(left, right) >= LEAST_BAR * width && kept >= LEAST_LEFT * width
  return hasBars ? cropColumns(picture, left, kept) : picture
}

/** Each column's standard deviation, with every step rounded to single precision. */
function columnSpreads({ width, height, pixels }: GreyPicture): Float32Array {
  const { fround } = Math
  return Float32Array.from({ length: width }, (_, column) => {
    let sum = 0
    for (let row = 0; row < height; row++) sum = fround(sum + (pixels[row * width + column] ?? 0))
    const mean = fround(sum / height)
    let squares = 0
    for (let row = 0; row < height; row++) {
      const deviation = fround((pixels[row * width + column] ?? 0) - mean)
      squares = fround(squares + fround(deviation * deviation))
    }
    return Math.sqrt(fround(squares / height))
  })
}
