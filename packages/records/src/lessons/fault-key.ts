import type { Repair } from '../checks/fixes/repairs.ts'
import { isMustFixPoint, type MustFixPoint } from '../checks/must-fix.ts'
import { fitLine } from '../core/line-fitting.ts'

export const FAULT_KEY_MOST = 120
const WORDS_MOST = 60
const NUMBERS = /[+-]?[0-9]+(?:[.,:][0-9]+)*/g
const NO_LETTER = /[^\p{L}]+/gu
const FAULT_KEY = /^live ([0-9]+) (\S+) (\S+)$/

/** What was wrong with a Post, and the step at which it was mended. */
export type Fault = {
  readonly check: number
  readonly step: string
  readonly point?: MustFixPoint
  readonly problem: string
}

/** What a fault's key tells: a point of the look, or the words of the problem. */
export type FaultParts = {
  readonly check: number
  readonly step: string
  readonly point?: MustFixPoint
  readonly words?: string
}

export function faultOf({ finding, step }: Pick<Repair, 'finding' | 'step'>): Fault {
  const { check, point, problem } = finding
  return { check, step, ...(point && { point }), problem }
}

/** The words of a problem without its numbers, so that the same fault on another Post has the same. */
export function faultWords(problem: string): string {
  const words = problem.toLowerCase().replace(NUMBERS, ' ').replace(NO_LETTER, ' ')
  return fitLine(words, WORDS_MOST).replaceAll(' ', '-')
}

/** The short text by which a fault is known again on another Post. */
export function faultKey({ check, step, point, problem }: Fault): string {
  const what = point ?? (faultWords(problem) || 'any')
  return `live ${check} ${step} ${what}`.slice(0, FAULT_KEY_MOST).trim()
}

export function faultParts(key: string): FaultParts | undefined {
  const [, check, step, what] = FAULT_KEY.exec(key) ?? []
  if (step === undefined) return undefined
  return { check: Number(check), step, ...(isMustFixPoint(what) ? { point: what } : { words: what }) }
}

/** Whether a problem that a Check found is the fault. */
export function faultMatches(
  { check, words }: FaultParts,
  found: { readonly check: number; readonly problem: string },
): boolean {
  if (words === undefined || found.check !== check) return false
  const foundWords = faultWords(found.problem)
  return foundWords === words || foundWords.startsWith(`${words}-`)
}
