import { clamp } from '@vellora/records/core/clamp.ts'
import { isCount, isNumber } from '@vellora/records/core/parsed.ts'

/** A shot's or a line's number, which an AI may also write as text. */
export function writtenNumber(value: unknown): number | undefined {
  if (typeof value === 'string') return /^\d+$/.test(value) ? Number(value) : undefined
  return isCount(value) ? value : undefined
}

/** An AI's number, clamped; `otherwise` for what is no number. */
export function clampedNumber(value: unknown, least: number, most: number, otherwise: number): number {
  return isNumber(value) ? clamp(value, least, most) : otherwise
}
