import { t } from './words.ts'

export const BYTES_IN_A_MEGABYTE = 1024 * 1024

const UNITS = ['B', 'KB', 'MB', 'GB', 'TB']

/** Rounded up to one decimal, so that a file just over its limit does not read as if it kept to it. */
export function megabytesUp(bytes: number): number {
  return Math.ceil((bytes / BYTES_IN_A_MEGABYTE) * 10) / 10
}

/** A number of bytes in words: "1.5 KB". */
export function describeFileSize(bytes: number): string {
  let amount = Number.isFinite(bytes) && bytes > 0 ? bytes : 0
  let unit = 0
  while (unit < UNITS.length - 1 && Math.round(amount) >= 1024) {
    amount /= 1024
    unit += 1
  }
  const rounded = unit === 0 || amount >= 9.95 ? Math.round(amount) : Math.round(amount * 10) / 10
  return t('{amount} {unit}', { amount: rounded, unit: UNITS[unit] ?? '' })
}
