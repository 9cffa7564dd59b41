import { BYTES_IN_A_MEGABYTE } from '../../core/file-size.ts'
import { toDecimals } from '../../core/rounding.ts'
import { t } from '../../core/words.ts'
import type { TimeStretch } from '../../timings/time-stretches.ts'

/** Places that a sentence lists before it counts the rest. */
const FEW = 6

/** Seconds as a Check's sentence shows them, exact enough to differ from the limits they are held to. */
export function seconds(value: number, ...limits: readonly number[]): string {
  return t('{seconds} s', { seconds: apartFrom(limits, value) })
}

/** A file's size, exact enough to differ from its limit in megabytes. */
export function megabytes(bytes: number, limit: number): string {
  return `${megabyteCount(bytes, limit)} MB`
}

export function megabyteCount(bytes: number, limit: number): number {
  return apartFrom([limit], bytes / BYTES_IN_A_MEGABYTE)
}

export function places(list: readonly string[]): string {
  if (list.length <= FEW) return list.join(', ')
  return t('{names} and {more} more', { names: list.slice(0, FEW).join(', '), more: list.length - FEW })
}

/** From when to when something goes on: "1.25–1.5 s". */
export function stretchPlaces(stretches: readonly TimeStretch[]): string {
  return places(
    stretches.map(({ start, end }) =>
      t('{start}–{end} s', { start: toDecimals(start, 2), end: toDecimals(end, 2) }),
    ),
  )
}

function apartFrom(limits: readonly number[], value: number): number {
  const decimals = [1, 2].find(count => !limits.includes(toDecimals(value, count)))
  return toDecimals(value, decimals ?? 3)
}
