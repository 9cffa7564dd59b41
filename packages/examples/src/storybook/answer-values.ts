import { isCount, isNumber } from '@vellora/records/core/parsed.ts'

/** A shot's or a line's number, which an AI may also write as text. */
export function writtenNumber(value: unknown): number | undefined {
  if (typeof value === 'string') return /^\d+$/.test(value) ? Number(value) : undefined
  return isCount(value) ? value : undefined
}

/** An AI's number held between two others, or what stands in for one that is none. */
export function held(value: unknown, least: number, most: number, otherwise: number): number {
  return isNumber(value) ? Math.min(most, Math.max(least, value)) : otherwise
}

/** The first characters of an AI's text. */
export function firstCharacters(value: unknown, most: number): string {
  return typeof value === 'string' ? [...value].slice(0, most).join('') : ''
}
