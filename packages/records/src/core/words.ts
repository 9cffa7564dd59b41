/** The languages that Vellora speaks. */
export type Language = 'en' | 'he'

/** The values for a text's `{placeholders}`, by name. */
export type WordValues = Readonly<Record<string, string | number>>

/** A text whose translation depends on the value of one placeholder. */
export type WordByValue = {
  readonly by: string
  readonly when: Readonly<Record<string, string | WordByValue>>
  readonly other: string
}

/** The plural forms of a translation. */
export type WordByCount = { readonly one: string; readonly two?: string; readonly other: string }

export type WordEntry = string | WordByValue | WordByCount

/** English texts, exactly as the code writes them, and how another language says them. */
export type WordTable = Readonly<Record<string, WordEntry>>

const tables = { en: new Map<string, WordEntry>(), he: new Map<string, WordEntry>() }
/** Each text by its words alone, for those whose places had other names when they were stored. */
const textsByWords = { en: new Map<string, string>(), he: new Map<string, string>() }

const PLACE = /\{([A-Za-z0-9_]+)\}/g

/** One or two Hebrew prefix letters (and, the, to, from...) that a value joins on to, then the placeholder. */
const PLACE_WITH_PREFIX = /(?:(?<![\u0590-\u05FF])([ובלמשהכ]{1,2})(-?))?\{([A-Za-z0-9_]+)\}/g

const BEGINS_HEBREW = /^[\u2066-\u2068]?״?[\u05D0-\u05EA]/

/** What `t` or `tn` was asked for. */
export type AskedText = { readonly form: string; readonly one?: string; readonly values?: WordValues }

let currentLanguage: Language = 'en'
let spokenLanguage: Language | undefined
let noteText: ((text: string, asked: AskedText) => void) | undefined

/** Translates an English text into the current language and fills its `{placeholders}`. */
export function t(english: string, values?: WordValues): string {
  const text = fill(chosenText(english, values), values)
  noteText?.(text, { form: english, ...(values && { values }) })
  return text
}

/** Translates a text that has a singular and a plural. The plural, `other`, is the translation's key. */
export function tn(count: number, one: string, other: string, values?: WordValues): string {
  const filling = { count, ...values }
  const text = fill(chosenByNumber(count, one, other), filling)
  noteText?.(text, { form: other, one, values: filling })
  return text
}

/** Runs synchronous work and notes each text that `t` and `tn` make for it. */
export function notingTexts<Result>(
  note: (text: string, asked: AskedText) => void,
  work: () => Result,
): Result {
  const before = noteText
  noteText = note
  try {
    return work()
  } finally {
    noteText = before
  }
}

/** Fills the placeholders of a text that is already translated. */
export function fill(text: string, values?: WordValues): string {
  if (!values) return text
  if (wordsLanguage() !== 'he') {
    return text.replace(PLACE, (place, name: string) => valueNamed(values, name) ?? place)
  }
  return text.replace(
    PLACE_WITH_PREFIX,
    (whole, prefix: string | undefined, hyphen: string, name: string) => {
      const value = valueNamed(values, name)
      if (value === undefined) return whole
      if (prefix === undefined) return value
      if (value === '') return prefix + hyphen
      return BEGINS_HEBREW.test(value) ? prefix + value : `${prefix}-${value}`
    },
  )
}

/** A number as an ordinal: 1st, 2nd, 11th. */
export function ordinalWords(count: number): string {
  const isTeen = [11, 12, 13].includes(count % 100)
  const english = (isTeen ? undefined : ORDINALS[count % 10]) ?? '{count}th'
  return t(english, { count })
}

const ORDINALS: Readonly<Record<number, string>> = { 1: '{count}st', 2: '{count}nd', 3: '{count}rd' }

/** Runs synchronous work with `language` as the current language. */
export function spokenIn<Result>(language: Language, work: () => Result): Result {
  const before = spokenLanguage
  spokenLanguage = language
  try {
    return work()
  } finally {
    spokenLanguage = before
  }
}

/** The current language. */
export function wordsLanguage(): Language {
  return spokenLanguage ?? currentLanguage
}

/** Sets the language of a process that speaks only one, as the window does. */
export function speakAlways(language: Language): void {
  currentLanguage = language
}

/** Whether a text is one of Vellora's own, which have their Hebrew, and not a person's. */
export function isOwnText(text: string): boolean {
  return tables.he.has(text)
}

/** Adds translations; an entry replaces the one that stands under the same text. */
export function addWords(language: Language, table: WordTable): void {
  for (const [english, entry] of Object.entries(table)) {
    tables[language].set(english, entry)
    textsByWords[language].set(wordsAlone(english), english)
  }
}

/** A stored text and its values, with the names that its places have now. */
export function asWrittenNow(
  stored: string,
  values: WordValues,
): { readonly english: string; readonly values: WordValues } {
  // A form without words only says in which order others stand; every other such form reads the same.
  if (!/\p{L}/u.test(wordsAlone(stored))) return { english: stored, values }
  const language = wordsLanguage()
  const english = tables[language].has(stored) ? stored : textsByWords[language].get(wordsAlone(stored))
  if (english === undefined || english === stored) return { english: stored, values }
  const names = placesOf(english)
  const renamed = placesOf(stored).map((name, place) => [names[place] ?? name, values[name] ?? ''])
  return { english, values: { ...values, ...Object.fromEntries(renamed) } }
}

/** The English texts that have a translation in the current language. */
export function knownTexts(): readonly string[] {
  return [...tables[wordsLanguage()].keys()]
}

/** The locale by which dates and numbers are written. */
export function wordsLocale(language: Language = wordsLanguage()): 'he-IL' | 'en-GB' {
  return language === 'he' ? 'he-IL' : 'en-GB'
}

function wordsAlone(text: string): string {
  return text.replace(PLACE, '{}')
}

function placesOf(text: string): readonly string[] {
  return Array.from(text.matchAll(PLACE), ([, name = '']) => name)
}

function valueNamed(values: WordValues | undefined, name: string): string | undefined {
  return values && Object.hasOwn(values, name) ? String(values[name]) : undefined
}

function chosenText(english: string, values: WordValues | undefined): string {
  const entry = tables[wordsLanguage()].get(english)
  if (typeof entry === 'string') return entry
  return entry && 'by' in entry ? chosenByValue(entry, values) : english
}

function chosenByNumber(count: number, one: string, other: string): string {
  const entry = tables[wordsLanguage()].get(other)
  if (typeof entry === 'object' && 'one' in entry) return chosenByCount(entry, count)
  if (count === 1) return one
  return typeof entry === 'string' ? entry : other
}

function chosenByValue(entry: WordByValue, values: WordValues | undefined): string {
  const value = valueNamed(values, entry.by)
  const chosen = value !== undefined && Object.hasOwn(entry.when, value) ? entry.when[value] : undefined
  return typeof chosen === 'object' ? chosenByValue(chosen, values) : (chosen ?? entry.other)
}

function chosenByCount(entry: WordByCount, count: number): string {
  if (count === 1) return entry.one
  return count === 2 ? (entry.two ?? entry.other) : entry.other
}
