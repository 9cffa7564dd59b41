/** What a reader of outside data answers: the value, or sentences that say what is wrong with it. */
export type ReadResult<Value> =
  { readonly ok: true; readonly value: Value } | { readonly ok: false; readonly problems: readonly string[] }

/** A typed field that breaks a rule; the one who shows it words it. */
export type FieldProblem<Field extends string = string, Rule extends string = string> = {
  readonly field: Field
  readonly rule: Rule
}

/** What a check of typed fields answers: the clean value, or the fields that broke a rule. */
export type CheckResult<Value, Problem = FieldProblem> =
  { readonly ok: true; readonly value: Value } | { readonly ok: false; readonly problems: readonly Problem[] }

export function isRecord(value: unknown): value is Readonly<Record<string, unknown>> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

export function isText(value: unknown): value is string {
  return typeof value === 'string' && value !== ''
}

export function isNumber(value: unknown): value is number {
  return Number.isFinite(value)
}

export function isPositive(value: unknown): value is number {
  return isNumber(value) && value > 0
}

export function isWholePositive(value: unknown): value is number {
  return Number.isInteger(value) && isPositive(value)
}

/** Whether a text names a moment, with or without an offset. */
export function isTime(value: unknown): value is string {
  return typeof value === 'string' && !Number.isNaN(Date.parse(value))
}

/** A value as a sentence quotes it: JSON, or "missing" where there is none. */
export function jsonText(value: unknown): string {
  return JSON.stringify(value) ?? 'missing'
}
