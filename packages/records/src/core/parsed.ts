/** What a reader of outside data answers: the value, or sentences that say what is wrong with it. */
export type ReadResult<Value> =
  { readonly ok: true; readonly value: Value } | { readonly ok: false; readonly problems: readonly string[] }

/** An input field that breaks a rule. The screen that shows it chooses the wording. */
export type FieldProblem<Field extends string = string, Rule extends string = string> = {
  readonly field: Field
  readonly rule: Rule
}

/** The result of validating input fields: the clean value, or the fields that broke a rule. */
export type CheckResult<Value, Problem = FieldProblem> =
  { readonly ok: true; readonly value: Value } | { readonly ok: false; readonly problems: readonly Problem[] }

/** The result of a validation that can fail in one way at a time. */
export type RuleResult<Value, Rule extends string> =
  { readonly ok: true; readonly value: Value } | { readonly ok: false; readonly rule: Rule }

/** The fields of a record from outside; each may hold anything. */
export type Fields = Readonly<Record<string, unknown>>

const LAST_DAY = Date.UTC(9999, 11, 31)
/** What stands in brackets behind a time is not read, however long it is. */
const TIME_MOST = 100

export function isRecord(value: unknown): value is Fields {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

export function isText(value: unknown): value is string {
  return typeof value === 'string' && value !== ''
}

/** Whether a text holds more than white space. */
export function isNotBlank(value: unknown): value is string {
  return typeof value === 'string' && value.trim() !== ''
}

/** Whether a value is a non-empty string of at most `most` characters. */
export function isTextUpTo(value: unknown, most: number): value is string {
  return isText(value) && value.length <= most
}

/** Whether a value is a string of at most `most` characters that is not only white space. */
export function isNotBlankUpTo(value: unknown, most: number): value is string {
  return isNotBlank(value) && value.length <= most
}

/** Whether a value is a string that matches a pattern. */
export function matchesPattern(form: RegExp, value: unknown): value is string {
  return typeof value === 'string' && form.test(value)
}

/** Unlike `isText`, accepts the empty string. */
export function isString(value: unknown): value is string {
  return typeof value === 'string'
}

export function isBoolean(value: unknown): value is boolean {
  return typeof value === 'boolean'
}

/** Whether a value is a list of texts, none of them empty. */
export function isTextList(value: unknown): value is readonly string[] {
  // `every` passes over the gaps of a list that has some; `Array.from` fills them.
  return Array.isArray(value) && Array.from(value).every(isText)
}

/** Whether a value is a non-empty list of non-empty strings. */
export function isFilledTextList(value: unknown): value is readonly string[] {
  return isTextList(value) && value.length > 0
}

/** Whether a value is a list of strings, empty ones included. */
export function areStrings(value: unknown): value is readonly string[] {
  return Array.isArray(value) && Array.from(value).every(isString)
}

export function isNumber(value: unknown): value is number {
  return Number.isFinite(value)
}

export function isPositive(value: unknown): value is number {
  return isNumber(value) && value > 0
}

export function isNegative(value: unknown): value is number {
  return isNumber(value) && value < 0
}

export function isNotNegative(value: unknown): value is number {
  return isNumber(value) && value >= 0
}

/** Whether a value is a fraction from 0 to 1, both included. */
export function isShare(value: unknown): value is number {
  return isNotNegative(value) && value <= 1
}

/** Whether a value is a fraction above 0 and up to 1. */
export function isPositiveShare(value: unknown): value is number {
  return isPositive(value) && value <= 1
}

export function isInteger(value: unknown): value is number {
  return Number.isInteger(value)
}

export function isWholePositive(value: unknown): value is number {
  return Number.isInteger(value) && isPositive(value)
}

/** Whether a value counts things: a whole number, 0 or more. */
export function isCount(value: unknown): value is number {
  return Number.isInteger(value) && isNumber(value) && value >= 0
}

/** Whether a value is a whole number within bounds, and small enough to be exact. */
export function isWholeBetween(
  value: unknown,
  least: number,
  most = Number.MAX_SAFE_INTEGER,
): value is number {
  return Number.isSafeInteger(value) && isNumber(value) && value >= least && value <= most
}

export function isOneOf<Value extends string>(values: readonly Value[], value: unknown): value is Value {
  return values.some(known => known === value)
}

/** Whether a text names a moment, with or without an offset. Calendar days end with the year 9999. */
export function isTime(value: unknown): value is string {
  return isTextUpTo(value, TIME_MOST) && Math.abs(Date.parse(value)) < LAST_DAY
}

export function isTimeOrNull(value: unknown): value is string | null {
  return value === null || isTime(value)
}

/** Whether a value is `null` or `undefined`. */
export function isAbsent(value: unknown): value is null | undefined {
  return value === undefined || value === null
}

/** A failed `ReadResult` with one problem. */
export function unreadable(problem: string): ReadResult<never> {
  return { ok: false, problems: [problem] }
}

/** A value's fields, or no fields when it is not a record; for destructuring untrusted data. */
export function fieldsOf(value: unknown): Fields {
  return isRecord(value) ? value : {}
}

/** The records in an untrusted list; empty when the value is not a list. */
export function recordsIn(value: unknown): readonly Fields[] {
  return Array.isArray(value) ? value.filter(isRecord) : []
}

/** The value when it is a string, otherwise the empty string. */
export function typedText(value: unknown): string {
  return typeof value === 'string' ? value : ''
}

/** The value trimmed when it is a string, otherwise the empty string. */
export function trimmedText(value: unknown): string {
  return typedText(value).trim()
}

/** The value trimmed, or `undefined` when it is blank or not a string. */
export function filledText(value: unknown): string | undefined {
  return trimmedText(value) || undefined
}

/** The clean value, or the fields that broke a rule. `value` may be `undefined` only when one did. */
export function checkedFields<Value, Field extends string, Rule extends string>(
  value: Value | undefined,
  ...rules: readonly (readonly [field: Field, broken: Rule | undefined])[]
): CheckResult<Value, FieldProblem<Field, Rule>> {
  const problems = rules.flatMap(([field, rule]) => (rule === undefined ? [] : [{ field, rule }]))
  return value === undefined || problems.length > 0 ? { ok: false, problems } : { ok: true, value }
}

/** The value, or the sentences in `broken`. `value` may be `undefined` only when there is one. */
export function checkedValue<Value>(
  value: Value | undefined,
  broken: readonly (string | false)[],
): ReadResult<Value> {
  const problems = broken.filter(isText)
  return value === undefined || problems.length > 0 ? { ok: false, problems } : { ok: true, value }
}

/** Reads every entry of a list. Each that does not read gives a sentence with its place, counted from 1. */
export function readEach<Value>(
  entries: readonly unknown[],
  read: (entry: unknown) => Value | null | undefined,
  sentenceAt: (place: number) => string,
): { readonly values: readonly Value[]; readonly problems: readonly string[] } {
  const values: Value[] = []
  const problems: string[] = []
  for (const [index, entry] of entries.entries()) {
    const value = read(entry)
    if (value === null || value === undefined) problems.push(sentenceAt(index + 1))
    else values.push(value)
  }
  return { values, problems }
}

/** Reads a list all or nothing: one unreadable entry fails it. */
export function readList<Value>(
  entries: readonly unknown[],
  read: (entry: unknown) => Value | null | undefined,
  sentenceAt: (place: number) => string,
): ReadResult<readonly Value[]> {
  const { values, problems } = readEach(entries, read, sentenceAt)
  return problems.length > 0 ? { ok: false, problems } : { ok: true, value: values }
}

/** The result of the first reader that accepts the value. */
export function firstRead<Value>(
  readers: readonly ((value: unknown) => Value | undefined)[],
  value: unknown,
): Value | undefined {
  for (const read of readers) {
    const found = read(value)
    if (found !== undefined) return found
  }
  return undefined
}

/** A result's value, or `undefined` when it failed. */
export function valueRead<Value>(result: ReadResult<Value>): Value | undefined {
  return result.ok ? result.value : undefined
}

/** Combines results into one: all their values, or all their problems. */
export function allRead<Value>(results: readonly ReadResult<Value>[]): ReadResult<readonly Value[]> {
  const problems = results.flatMap(result => (result.ok ? [] : result.problems))
  if (problems.length > 0) return { ok: false, problems }
  return { ok: true, value: results.flatMap(result => (result.ok ? [result.value] : [])) }
}

/** `JSON.parse` that returns `undefined` for invalid JSON. */
export function parsedJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

/** Limits a failed result to its first `most` problems. */
export function firstProblems<Value>(result: ReadResult<Value>, most: number): ReadResult<Value> {
  return result.ok ? result : { ok: false, problems: result.problems.slice(0, most) }
}

/** A value as a sentence quotes it: JSON, or "missing" where there is none. */
export function jsonText(value: unknown): string {
  try {
    return JSON.stringify(value) ?? 'missing'
  } catch {
    // Nested too deep to be written.
    return '...'
  }
}

/** Like `jsonText`, but writes a missing value as "undefined". */
export function givenText(value: unknown): string {
  return value === undefined ? 'undefined' : jsonText(value)
}
