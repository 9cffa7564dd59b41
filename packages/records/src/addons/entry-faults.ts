import { isTextUpTo } from '../core/parsed.ts'
import type { AddProblem } from '../core/read-fields.ts'
import { t, type WordValues } from '../core/words.ts'

/** Notes what is wrong with an entry of the catalogue. A sentence's {where} is the entry. */
export type Fault = (sentence: string, values?: WordValues) => undefined

export function faultsOf(where: string, addProblem: AddProblem): Fault {
  return (sentence, values) => addProblem(t(sentence, { where, ...values }))
}

/** A text that is not empty and not longer than it may be. */
export function textWithin(most: number, value: unknown): string | undefined {
  return isTextUpTo(value, most) ? value : undefined
}
