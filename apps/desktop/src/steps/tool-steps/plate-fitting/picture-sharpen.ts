/*
 * Sharpens a picture by pushing each byte away from its blurred value. The blur runs three box
 * passes along every row and then along every column, on a copy, so the original bytes are still
 * there to compare with. The weights are whole numbers worked out in single precision, which makes
 * the rounding part of the result.
 */
import { clamp } from '@vellora/records/core/clamp.ts'
import type { RgbPicture } from './picture-resize.ts'

/** `ww` weighs each value within `reach`, `fw` the two just outside it; both with 24 fraction bits. */
type BoxLine = { readonly reach: number; readonly ww: number; readonly fw: number }

const UNSHARP = { radius: 2, percent: 40, threshold: 2 }
/** Three box blurs in a row come close to a Gaussian one. */
const PASSES = 3
const ONE = 2 ** 24

export function unsharpMask(picture: RgbPicture): RgbPicture {
  const rgb = blurred(picture)
  for (let at = 0; at < rgb.length; at++) {
    const value = picture.rgb[at] ?? 0
    const difference = value - (rgb[at] ?? 0)
    // A difference of 2 adds nothing, 3 adds 1 (1.2 cut towards zero), and -5 takes off 2.
    const gain =
      Math.abs(difference) > UNSHARP.threshold ? Math.trunc((difference * UNSHARP.percent) / 100) : 0
    rgb[at] = clamp(value + gain, 0, 255)
  }
  return { ...picture, rgb }
}

function blurred({ width, height, rgb }: RgbPicture): Uint8Array {
  const box = boxBlurLine(UNSHARP.radius)
  const copy = new Uint8Array(rgb)
  const buffer = new Uint8Array(Math.max(width, height))
  // Both views share one buffer. That works because each pass refills its line before reading it.
  const [row, column] = [buffer.subarray(0, width), buffer.subarray(0, height)]
  const blur = (start: number, step: number, line: Uint8Array) => {
    for (let pass = 0; pass < PASSES; pass++) boxBlurPass(copy, start, step, line, box)
  }
  for (let y = 0; y < height; y++) for (const channel of [0, 1, 2]) blur(y * width * 3 + channel, 3, row)
  for (let byte = 0; byte < width * 3; byte++) blur(byte, width * 3, column)
  return copy
}

/**
 * Finds a box with a fractional radius whose three passes together have the variance of the wanted
 * blur. Radius 2 gives a variance of 4/3 for each pass, `whole` 1 and `boxRadius` 1 + (-6 / -16) =
 * 1.375. So `reach` is 1, `ww` 4473924 and `fw` 1677722, and three `ww` plus two `fw` make exactly
 * `ONE`.
 */
function boxBlurLine(radius: number): BoxLine {
  const { fround } = Math
  const variance = fround((radius * radius) / PASSES)
  const whole = Math.floor((fround(Math.sqrt(12 * variance + 1)) - 1) / 2)
  const above = fround((2 * whole + 1) * fround(whole * (whole + 1) - fround(3 * variance)))
  const below = fround(6 * fround(variance - (whole + 1) ** 2))
  const boxRadius = fround(whole + fround(above / below))
  const reach = Math.trunc(boxRadius)
  const ww = Math.trunc(fround(ONE / fround(2 * boxRadius + 1)))
  return { reach, ww, fw: Math.floor((ONE - (2 * reach + 1) * ww) / 2) }
}

/** Blurs one line of the picture in place. `line` is scratch space of the line's length. */
function boxBlurPass(values: Uint8Array, start: number, step: number, line: Uint8Array, box: BoxLine): void {
  const { reach, ww, fw } = box
  const last = line.length - 1
  for (let x = 0; x <= last; x++) line[x] = values[start + x * step] ?? 0
  // Beyond either end of the line, the end value repeats.
  const at = (x: number) => line[clamp(x, 0, last)] ?? 0
  let inside = 0
  for (let x = -reach; x <= reach; x++) inside += at(x)
  for (let x = 0; x <= last; x++) {
    const next = at(x + reach + 1)
    // Adding half of `ONE` rounds to the nearest value. The weights add up to no more than `ONE`,
    // so the sum stays below 2 ** 32 and fits the unsigned shift.
    values[start + x * step] = (ww * inside + fw * (at(x - reach - 1) + next) + ONE / 2) >>> 24
    // Slides the window one place on, so the cost of a value does not grow with `reach`.
    inside += next - at(x - reach)
  }
}
