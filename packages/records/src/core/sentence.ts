import { isNumber, isRecord, isString, isText } from './parsed.ts'
import { asWrittenNow, notingTexts, spokenIn, t, tn, wordsLanguage } from './words.ts'

/**
 * A text that is translated later, perhaps by another process: the English form as `t` takes it, and what fills its
 * places. It is plain data, which can be stored and sent.
 */
export type Sentence = {
  readonly form: string
  /** What `form` is for a `count` of one. */
  readonly one?: string
  readonly values?: SentenceValues
  /** Its Hebrew, for whoever has only the texts or could not say it from the form. */
  readonly he?: string
}

/** A `Sentence` is translated with the whole. Names and numbers are the same in every language. */
export type SentenceValues = Readonly<Record<string, string | number | Sentence>>

/** A text without places is its own form. */
export type Wording = string | Sentence

export function sentence(form: string, values: SentenceValues): Sentence {
  return { form, values }
}

/** Makes a text the part of a sentence that is translated with it. */
export function asSentence(wording: Wording): Sentence {
  return typeof wording === 'string' ? { form: wording } : wording
}

/** A text that came in English, and perhaps in Hebrew too. */
export function inBoth(english: string, he: string | undefined): Wording {
  return he === undefined ? english : { form: english, he }
}

/** What `say` says in each language, where the Hebrew is loaded. */
export function saidInBoth(say: () => string): Wording {
  const [english, he] = [spokenIn('en', say), spokenIn('he', say)]
  return inBoth(english, he === english ? undefined : he)
}

/** Sentences one after another. */
export function sentences(...parts: readonly Wording[]): Sentence {
  const form = parts.map((_, place) => `{${place}}`).join(' ')
  return { form, values: Object.fromEntries(parts.map((part, place) => [place, asSentence(part)])) }
}

/**
 * What `work` words with `t` or `tn`, as a `Sentence`. Texts that it joined by itself stay one English text in there, so
 * the Hebrew is said along where it is loaded.
 */
export function sentenceBy<Result extends Wording | Error | null | undefined>(
  work: () => Result,
): Result | Sentence {
  const noted = new Map<string, Sentence>()
  const result = spokenIn('en', () =>
    notingTexts((text, { values, ...form }) => {
      const parts = Object.entries(values ?? {}).map(([name, value]) => [
        name,
        noted.get(`${value}`) ?? value,
      ])
      noted.set(text, values ? { ...form, values: Object.fromEntries(parts) } : form)
    }, work),
  )
  const worded = typeof result === 'string' && noted.get(result)
  if (!worded) return result
  const he = spokenIn('he', work)
  return typeof he === 'string' && he !== result ? { ...worded, he } : worded
}

/** The text in the language in force. `translate` finds the words of a text without places. */
export function sentenceText(
  wording: Wording,
  translate: (text: string) => string = text => t(text),
): string {
  const { form, one, values, he } = asSentence(wording)
  if (he !== undefined && wordsLanguage() === 'he') return he
  if (!values) return translate(form)
  const filling = Object.fromEntries(
    Object.entries(values).map(([name, value]) => [
      name,
      typeof value === 'object' ? sentenceText(value, translate) : value,
    ]),
  )
  if (one !== undefined) return tn(Number(values.count), one, form, filling)
  const now = asWrittenNow(form, filling)
  return t(now.english, now.values)
}

export function englishText(wording: Wording): string {
  return spokenIn('en', () => sentenceText(wording))
}

/** Whether a stored value is such a text. Ours hold sentences in each other only a few deep. */
export function isWording(value: unknown): value is Wording {
  return isText(value) || isSentence(value, 10)
}

function isSentence(value: unknown, deepest: number): value is Sentence {
  if (deepest === 0 || !isRecord(value) || !isText(value.form)) return false
  const { one, he, values = {} } = value
  return (
    (one === undefined || isText(one)) &&
    (he === undefined || isText(he)) &&
    isRecord(values) &&
    Object.values(values).every(part => isString(part) || isNumber(part) || isSentence(part, deepest - 1))
  )
}
