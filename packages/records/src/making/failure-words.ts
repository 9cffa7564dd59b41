import { quoted } from '../core/agent-quoted.ts'
import { hasHebrew } from '../core/has-hebrew.ts'
import { sentenceText, type Wording } from '../core/sentence.ts'
import { knownTexts, type Language, t, tn, type WordValues, wordsLanguage } from '../core/words.ts'
import { joinedValueInLanguage } from './joined-values.ts'

export const STOPPED_REASON_FALLBACK = 'Vellora could not do this one. Look at it again, then try once more.'

/** Where sentences were joined, and what is wrong was joined to the step and to what it broke. */
const SENTENCE_START = /(?<=[.!?:] |^Step "[^"]*" )/gu

/** A name in Hebrew quotation marks, or kept apart from the writing around it. */
const QUOTED_NAME = /״[^״]*״|\u2068[^\u2069]*\u2069/g

/** Decimals have a full stop too. How a program ended stands in brackets, and has none. */
const LAST_SENTENCE = /^(.+[.!?)]) (\p{Lu}(?:[^.!?]|[.](?=\d))*[.!?])$/su

const PROGRAM_EXIT = /^(.+?) \((\w+) exited with ([^:()]+)(?:: (.+))?\)(\.?)$/s

const PLACE = /\{(\w+)\}/
const PLACES = new RegExp(PLACE, 'g')

/** The sentences in which most failures are worded, in the order in which they are tried. */
const REFUSALS = ['Vellora could not {what}. {why}', '{who}, so Vellora cannot {what}.']

/** Forms with too few words for `formsLike`. They come after the longer forms, whose sentences they would fit. */
const SHORT_FORMS = [
  'download {file}',
  'write {file}',
  'send part {part} of {what}',
  'sign in to {name}',
  'connect {name}',
  '{name} refused {call}: {said}',
  '{name} could not run {call}: {said}',
  'Step "{id}"',
  'Feature "{heading}": {problem}',
  'Cannot read {what} ({file}): {problem}',
  '"{path}" {why}',
  'schema.{key} {why}',
  'is not one of {known}.',
  '{name} must be one of {known}.',
  '{key} is not a list.',
  'Job {number} of step "{id}" {fault}.',
  '{count} seconds',
  '{seconds} s',
  '{count} minutes',
]

/** The last form that is tried, since it fits many sentences that have a form of their own. */
const WITH_A_REASON = '{sentence}: {problem}'

/** Sizes, counts and names. */
const KEPT = new Set(['room', 'has', 'holds', 'file', 'pageName', 'key', 'known'])

/** None of them goes on into another sentence. */
const NEXT_SENTENCE = /[.!?] \p{Lu}/u

/** A sentence with one of these in English would be half in one language, half in the other. */
const HAVE_TO_BE_KNOWN = /^(what|why|who|over|sentence)\d?$/

const NUMBER = /^number\d?$/

/** What a failed call to the system says reads like an action of ours: "connect ETIMEDOUT". */
const SYSTEM_CALL = /^[a-z]+ E[A-Z]{3,}\b/

const FILE_ENDING = /\.[A-Za-z0-9]{2,5}$/

/**
 * The fewest letters of its own with which a known text counts as a form. Shorter ones fit unrelated sentences, unless
 * whatever fills them is known, too, or a number: "Scene {number} {why}".
 */
const FORM_LETTERS_MIN = 12

/** Others write some of these texts: what is longer, or has more parts, is not looked for. */
const ENGLISH_MAX = 2000
const PARTS_MAX = 120

/** Taken apart once for all sentences: there are thousands. */
let knownForms: {
  readonly language?: Language
  readonly texts: number
  readonly longest: readonly { readonly form: string; readonly own: readonly string[] }[]
} = { texts: 0, longest: [] }

/** Translates a part of a sentence; `undefined` when its words are not known. */
type Translate = (english: string) => string | undefined

/**
 * Why something stopped, in the language in force. `unknownWords` says a sentence whose words are not all known; by
 * default it says only that something stopped.
 */
export function stoppedReason(
  reason: Wording,
  unknownWords: (sentence: string) => string = () => t(STOPPED_REASON_FALLBACK),
): string {
  return sentenceText(reason, text => {
    // `t` notes for `sentenceBy` that this part is translated too.
    if (wordsLanguage() === 'en') return t(text)
    // Looked for first: an English sentence may name a Hebrew file.
    const known = inLanguage(text)
    if (known !== undefined && !isHalfEnglish(known)) return known
    if (hasHebrew(text)) return text
    const isName = text !== reason && !/[.!?]$/.test(text)
    return isName ? text : unknownWords(text)
  })
}

/** Whether a Hebrew text holds more English than a name: what a program said, or a reason that is not known. */
export function isHalfEnglish(text: string): boolean {
  return wordsLanguage() === 'he' && /[A-Za-z]+ [a-z]+ [a-z]+/.test(text.replace(QUOTED_NAME, ''))
}

/** A sentence in the language in force. Texts that came into it ready-made, as from the online service, are recognised. */
export function translated(wording: Wording): string {
  return sentenceText(wording, text => (wordsLanguage() === 'en' ? t(text) : (inLanguage(text) ?? text)))
}

/** Tells the agent how far a change of many things got before one was refused. The agent reads English. */
export function stoppedPartWayForAgent({
  done,
  total,
  reason,
  at = '',
}: {
  readonly done: number
  readonly total: number
  readonly reason: string
  /** What it stopped at. */
  readonly at?: string
}): string {
  const place = at === '' ? '' : `${quoted(at)}: `
  return `${done} of ${total} done. It stopped at ${place}${quoted(reason)}. The ${done} done stand; the other ${total - done} were not done.`
}

/**
 * Translates an English sentence, also one whose places were filled before it came here. `shortForms` are
 * the caller's own forms that have too few words to be found.
 */
export function inLanguage(english: string, shortForms: readonly string[] = []): string | undefined {
  // Caches the parts of the sentence: several forms ask for the same ones, and the work would double with each.
  const known = new Map<string, string | undefined>()
  let parts = 0
  const translate: Translate = text => {
    if (!known.has(text) && parts++ < PARTS_MAX) {
      known.set(text, translateUncached(text, translate, shortForms))
    }
    return known.get(text)
  }
  return english.length > ENGLISH_MAX ? undefined : translate(english)
}

function translateUncached(
  english: string,
  translate: Translate,
  shortForms: readonly string[],
): string | undefined {
  const whole = t(english)
  if (whole !== english) return whole
  if (SYSTEM_CALL.test(english)) return undefined
  // Hebrew has no capitals: what begins a sentence may be known from the middle of one.
  const inside = english.charAt(0).toLowerCase() + english.slice(1)
  if (t(inside) !== inside) return t(inside)
  // A form that ends in a reason would take the sentence after it for a part of that.
  const known = lastSentenceApart(english, translate) ?? exitApart(english, translate)
  if (known) return known
  let halfKnown: string | undefined
  for (const form of [...REFUSALS, ...formsLike(english), ...SHORT_FORMS, ...shortForms, WITH_A_REASON]) {
    const places = placesIn(form, english)
    const values = places && valuesInLanguage(form, places, translate)
    const said = values && translateForm(form, values)
    if (said !== undefined && !isHalfEnglish(said)) return said
    halfKnown ??= said
  }
  const joined =
    listApart(english) ??
    codeApart(english, translate) ??
    sentencesApart(english, translate) ??
    fullStopApart(english, translate)
  return joined !== undefined && !isHalfEnglish(joined) ? joined : (halfKnown ?? joined)
}

/** What is missing, one after another: "the song (a track), the lyrics" */
function listApart(english: string): string | undefined {
  for (const { index } of english.matchAll(/, /g)) {
    const [first, others] = [english.slice(0, index), english.slice(index + 2)]
    const rest = t(first) !== first && (t(others) !== others ? t(others) : listApart(others))
    if (rest) return `${t(first)}, ${rest}`
  }
  return undefined
}

/** A sentence with a failure's code after it: "... is full. (ENOSPC)" */
function codeApart(english: string, translate: Translate): string | undefined {
  const [, sentence, code] = /^(.+)( \([A-Z][A-Z0-9_]+\))$/s.exec(english) ?? []
  const translated = sentence && translate(sentence)
  return translated && translated + code
}

/** What got the full stop of a sentence after it was filled: "HeyGen would not make the video (…)." */
function fullStopApart(english: string, translate: Translate): string | undefined {
  const translated = english.endsWith(').') && translate(english.slice(0, -1))
  return translated ? `${translated}.` : undefined
}

/** How a program ended, which stands after what it said itself: "Claude stopped: ... (Claude exited with code 1)." */
function exitApart(english: string, translate: Translate): string | undefined {
  const [, trouble, name = '', code = '', said, end = ''] = PROGRAM_EXIT.exec(english) ?? []
  const first = trouble && translate(trouble)
  if (!first) return undefined
  const form = said
    ? '{trouble} ({name} exited with {code}: {said})'
    : '{trouble} ({name} exited with {code})'
  return t(form, { trouble: first, name, code: translate(code) ?? code, said: said ?? '' }) + end
}

function lastSentenceApart(english: string, translate: Translate): string | undefined {
  const [, before, last] = LAST_SENTENCE.exec(english) ?? []
  const end = last && translate(last)
  const first = end && before && !isHalfEnglish(end) && translate(before)
  return first ? `${first} ${end}` : undefined
}

/** Sentences that were joined before they came here; `undefined` unless each of them is known. */
function sentencesApart(english: string, translate: Translate): string | undefined {
  for (const { index } of english.matchAll(SENTENCE_START)) {
    const first = translate(english.slice(0, index).trimEnd())
    const rest = first && translate(english.slice(index))
    if (rest) return `${first} ${rest}`
  }
  return undefined
}

/** The texts with places whose own words all stand in a sentence, those that say most of it first. */
function formsLike(english: string): readonly string[] {
  return longForms()
    .filter(({ own }) => own.every(words => english.includes(words)))
    .map(({ form }) => form)
}

function longForms(): typeof knownForms.longest {
  const texts = knownTexts()
  if (knownForms.language === wordsLanguage() && knownForms.texts === texts.length) return knownForms.longest
  const longest = texts
    .filter(text => text.includes('{'))
    .map(form => ({ form, own: form.split(PLACE).filter((_, index) => index % 2 === 0) }))
    .map(({ form, own }) => ({ form, own, letters: own.join('').match(/\p{L}/gu)?.length ?? 0 }))
    .filter(({ form, letters }) => letters >= FORM_LETTERS_MIN || (letters > 0 && isHeld(form)))
    .sort((one, other) => other.letters - one.letters)
  knownForms = { language: wordsLanguage(), texts: texts.length, longest }
  return longest
}

/** Whether nothing fills a form but a number, a name in quotes and what is known. */
function isHeld(form: string): boolean {
  const names = Array.from(form.replace(/"\{\w+\}"/g, '').matchAll(PLACES), ([, name = '']) => name)
  return names.every(name => NUMBER.test(name) || HAVE_TO_BE_KNOWN.test(name))
}

function translateForm(form: string, values: WordValues): string {
  const filled = t(form, values)
  return 'count' in values ? tn(Number(values.count), filled, form, values) : filled
}

function valuesInLanguage(
  form: string,
  places: Readonly<Record<string, string>>,
  translate: Translate,
): WordValues | undefined {
  const values: Record<string, string> = {}
  for (const [name, text] of Object.entries(places)) {
    if (KEPT.has(name) && NEXT_SENTENCE.test(text)) return undefined
    if (NUMBER.test(name) && !/^\d+$/.test(text)) return undefined
    if (name === 'count' && !/^\d\S*$/.test(text)) return undefined
    if (name === 'name' && isAfterSentence(text, translate)) return undefined
    // A short form fits what is no file, too: "download the pages of the film".
    const isShort = name === 'file' && SHORT_FORMS.includes(form)
    if (isShort && isHalfEnglish(text) && !FILE_ENDING.test(text)) return undefined
    const isName = KEPT.has(name) || form.includes(`"{${name}}"`)
    // What a tool made has no file name yet: "download the narration".
    const kept = name === 'file' && text.startsWith('the ') ? t(text) : text
    const translated = isName ? kept : (joinedValueInLanguage(name, text) ?? translate(text))
    // Why a program stopped is set apart from the Hebrew, and stands there as it is.
    const isApart = name === 'why' && t(form).includes('\u2068{why}\u2069')
    if (translated === undefined && HAVE_TO_BE_KNOWN.test(name) && !isApart) return undefined
    values[name] = translated ?? text
  }
  return values
}

/** Whether a name has taken in the known sentences that stand before it. */
function isAfterSentence(name: string, translate: Translate): boolean {
  const [, before] = /^(.+[.!?]) \p{Lu}[^.!?]*$/su.exec(name) ?? []
  return before !== undefined && translate(before) !== undefined
}

/**
 * What fills a form's places in a text. Each place ends where the form's next words first come: a pattern, which tries
 * every way, takes minutes for a text that is made for that.
 */
function placesIn(form: string, english: string): Readonly<Record<string, string>> | undefined {
  const [first = '', ...rest] = form.split(PLACE)
  if (!english.startsWith(first)) return undefined
  const places = new Map<string, string>()
  let from = first.length
  for (let part = 0; part < rest.length; part += 2) {
    const [name = '', own = ''] = rest.slice(part, part + 2)
    const isLast = part + 2 === rest.length
    const to = isLast ? english.length - own.length : english.indexOf(own, from + 1)
    if (to <= from || !english.startsWith(own, to)) return undefined
    const text = english.slice(from, to)
    if ((places.get(name) ?? text) !== text) return undefined
    places.set(name, text)
    from = to + own.length
  }
  return Object.fromEntries(places)
}
