// In whole numbers, so that every Computer gets the same bytes.
import { sumOf } from '../core/sums.ts'

export type ResampleFilter = { readonly support: number; readonly weight: (distance: number) => number }

/** What one pixel of a resized side is made of: the source pixels from `first` on, by these weights. */
export type Taps = { readonly first: number; readonly weights: Int32Array }

const PRECISION_BITS = 22

export function resampleTaps(inSize: number, outSize: number, filter: ResampleFilter): readonly Taps[] {
  const scale = inSize / outSize
  const filterScale = Math.max(scale, 1)
  const support = filter.support * filterScale
  return Array.from({ length: outSize }, (_, place) => {
    const centre = (place + 0.5) * scale
    const first = Math.max(0, Math.trunc(centre - support + 0.5))
    const length = Math.min(inSize, Math.trunc(centre + support + 0.5)) - first
    const weights = Array.from({ length }, (_, k) =>
      filter.weight((k + first - centre + 0.5) * (1 / filterScale)),
    )
    const sum = sumOf(weights) || 1
    return { first, weights: Int32Array.from(weights, weight => fixedPoint(weight / sum)) }
  })
}

/** The weighed sum of values that lie `stride` apart. It may leave the range of a byte. */
export function weighed(values: Uint8Array, start: number, stride: number, weights: Int32Array): number {
  let sum = 1 << (PRECISION_BITS - 1)
  for (let k = 0; k < weights.length; k++) sum += (values[start + k * stride] ?? 0) * (weights[k] ?? 0)
  return sum >> PRECISION_BITS
}

function fixedPoint(weight: number): number {
  return Math.trunc(weight * 2 ** PRECISION_BITS + (weight < 0 ? -0.5 : 0.5))
}
