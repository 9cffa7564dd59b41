import { jsonText } from '../core/parsed.ts'
import type { AddProblem } from '../core/read-fields.ts'
import { t } from '../core/words.ts'

/** Reads the numbers out of the `measured` setting of a Check step. */
export function measuredNumbers(measured: Readonly<Record<string, unknown>>, addProblem: AddProblem) {
  return (name: string, fits: (value: unknown) => value is number, what: string): number | undefined => {
    const value = measured[name]
    if (fits(value)) return value
    const values = { name, given: jsonText(value), what }
    return addProblem(t('has {name} {given} in measured, which must be {what}.', values))
  }
}
