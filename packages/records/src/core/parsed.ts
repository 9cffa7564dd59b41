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

/** What a rule answers when at most one thing can be wrong. */
export type RuleResult<Value, Rule extends string> =
  { readonly ok: true; readonly value: Value } | { readonly ok: false; readonly rule: Rule }

/** The fields of a record from outside; each may hold anything. */
export type Fields = Readonly<Record<string, unknown>>

const LAST_DAY = Date.UTC(9999, 11, 31)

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

/** Whether a value is a text of so many characters at the most, and not an empty one. */
export function isTextUpTo(value: unknown, most: number): value is string {
  return isText(value) && value.length <= most
}

/** The same, and it holds more than white space. */
export function isNotBlankUpTo(value: unknown, most: number): value is string {
  return isNotBlank(value) && value.length <= most
}

/** Whether a value is a text that a pattern fits. */
export function isTextLike(form: RegExp, value: unknown): value is string {
  return typeof value === 'string' && form.test(value)
}

/** Whether a value is a text, be it empty. */
export function isAnyText(value: unknown): value is string {
  return typeof value === 'string'
}

/** Whether a value is a list of texts, none of them empty. */
export function isTextList(value: unknown): value is readonly string[] {
  // `every` passes over the gaps of a list that has some; `Array.from` fills them.
  return Array.isArray(value) && Array.from(value).every(isText)
}

/** The same, and the list has something in it. */
export function isFilledTextList(value: unknown): value is readonly string[] {
  return isTextList(value) && value.length > 0
}

/** Whether a value is a list of texts, be they empty. */
export function areTexts(value: unknown): value is readonly string[] {
  return Array.isArray(value) && Array.from(value).every(isAnyText)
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

/** Whether a value is a part of a whole, from none (0) to all of it (1). */
export function isShare(value: unknown): value is number {
  return isNotNegative(value) && value <= 1
}

/** The same, but none does not count. */
export function isPositiveShare(value: unknown): value is number {
  return isPositive(value) && value <= 1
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
  return typeof value === 'string' && Math.abs(Date.parse(value)) < LAST_DAY
}

export function isTimeOrNull(value: unknown): value is string | null {
  return value === null || isTime(value)
}

/** Whether an answer left a field out, in either of the ways in which answers do. */
export function isAbsent(value: unknown): value is null | undefined {
  return value === undefined || value === null
}

/** A reader's answer to what it cannot read. */
export function unreadable(problem: string): ReadResult<never> {
  return { ok: false, problems: [problem] }
}

/** The fields of a typed or received value; one that is no record has none. */
export function fieldsOf(value: unknown): Fields {
  return isRecord(value) ? value : {}
}

/** The records of a list that may hold anything; no list has none. */
export function recordsIn(value: unknown): readonly Fields[] {
  return Array.isArray(value) ? value.filter(isRecord) : []
}

/** A typed text; anything else counts as nothing typed. */
export function typedText(value: unknown): string {
  return typeof value === 'string' ? value : ''
}

/** A typed text without the white space around it. */
export function trimmedText(value: unknown): string {
  return typedText(value).trim()
}

/** The same, but nothing for a text with nothing in it. */
export function filledText(value: unknown): string | undefined {
  return trimmedText(value) || undefined
}

/** The clean value, or the fields that broke a rule. Without a value there is always such a field. */
export function checkedFields<Value, Field extends string, Rule extends string>(
  value: Value | undefined,
  ...rules: readonly (readonly [field: Field, broken: Rule | undefined])[]
): CheckResult<Value, FieldProblem<Field, Rule>> {
  const problems = rules.flatMap(([field, rule]) => (rule === undefined ? [] : [{ field, rule }]))
  return value === undefined || problems.length > 0 ? { ok: false, problems } : { ok: true, value }
}

/** The value that a reader made, or sentences for the rules that are broken. Without a value one always is. */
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

/** Reads a list that counts only as a whole. */
export function readList<Value>(
  entries: readonly unknown[],
  read: (entry: unknown) => Value | null | undefined,
  sentenceAt: (place: number) => string,
): ReadResult<readonly Value[]> {
  const { values, problems } = readEach(entries, read, sentenceAt)
  return problems.length > 0 ? { ok: false, problems } : { ok: true, value: values }
}

/** What the first reader makes of a value that can read it. */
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

/** The value that a reader made, where what it found wrong does not matter. */
export function valueRead<Value>(result: ReadResult<Value>): Value | undefined {
  return result.ok ? result.value : undefined
}

/** What several readers gave as one list, or all that they found wrong. */
export function allRead<Value>(results: readonly ReadResult<Value>[]): ReadResult<readonly Value[]> {
  const problems = results.flatMap(result => (result.ok ? [] : result.problems))
  if (problems.length > 0) return { ok: false, problems }
  return { ok: true, value: results.flatMap(result => (result.ok ? [result.value] : [])) }
}

/** What a JSON text holds; nothing when it is none. */
export function parsedJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

/** A reader's answer with no more problems than a person, or an AI, can take in. */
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

/** The same, but where there is none it says "undefined". */
export function givenText(value: unknown): string {
  return value === undefined ? 'undefined' : jsonText(value)
}
