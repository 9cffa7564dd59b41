import { lyricWordKey, pairWordKeys } from '../../footage/lyric/lyric-words.ts'
import type { HeardWord } from '../../timings/word-timings.ts'

/** How well a take says its sentence. */
export type SentenceHearing = {
  /** The sentence's words, and how many of them were heard. */
  readonly words: number
  readonly heard: number
  /** Words heard that are not the sentence's. */
  readonly extras: number
  /** Where the take is to be cut, in seconds, when the sentence's end was heard. */
  readonly keep?: number
  readonly clean: boolean
}

/** A word as it is compared, and the heard words in which it begins and ends. */
type KeyedWord = { readonly key: string; readonly first: number; readonly index: number }

const HEARD_AT_LEAST = 0.7
const EXTRA_WORDS_AT_MOST = 1
const TAIL_KEPT_SECONDS = 0.12
const LAST_WORDS_LOOKED_FOR = 3
const MISHEARD_FOLLOWS_WITHIN_SECONDS = 0.5

const BETWEEN_WORDS = /[\s\u2010-\u2015-]+/u
/** Stands for any number; no word's own key looks like it. */
const NUMBER = '#'
const BIG_NUMBER_WORDS = ['hundred', 'thousand', 'million', 'billion']
const SPOKEN_NUMBER_WORDS = new Set([
  ...['zero', 'one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine', 'ten'],
  ...['eleven', 'twelve', 'thirteen', 'fourteen', 'fifteen', 'sixteen', 'seventeen', 'eighteen', 'nineteen'],
  ...['twenty', 'thirty', 'forty', 'fifty', 'sixty', 'seventy', 'eighty', 'ninety'],
  ...BIG_NUMBER_WORDS,
])

export function narrationLanguage(narration: string): 'he' | 'en' {
  const hebrew = narration.match(/[\u05D0-\u05EA]/g)?.length ?? 0
  const latin = narration.match(/[A-Za-z]/g)?.length ?? 0
  return hebrew > latin ? 'he' : 'en'
}

/** Compares a sentence with the words heard in one take of it. */
export function hearSentence(
  sentence: string,
  heardWords: readonly HeardWord[],
  language: string,
): SentenceHearing {
  const keys = keyedWords([sentence], language).map(({ key }) => key)
  const words = keys.length
  if (words === 0) return { words, heard: 0, extras: 0, clean: true }
  const spoken = keyedWords(
    heardWords.map(({ word }) => word),
    language,
  )
  const { partners, heard } = firstSaying(
    keys,
    spoken.map(({ key }) => key),
  )
  const end = sentenceEnd(partners, spoken, heardWords)
  const said = end === undefined ? spoken.length : end + 1
  // Each word of the sentence excuses one heard word: its partner, or what it was misheard as.
  const extras = Math.max(0, said - words)
  const keep = end === undefined ? undefined : cutAfter(heardWords, spoken[end]?.index ?? 0)
  return {
    words,
    heard,
    extras,
    ...(keep !== undefined && { keep }),
    clean: keep !== undefined && heard >= HEARD_AT_LEAST * words && extras <= EXTRA_WORDS_AT_MOST,
  }
}

function keyedWords(texts: readonly string[], language: string): readonly KeyedWord[] {
  const keyed = texts.flatMap((text, index) =>
    text
      .split(BETWEEN_WORDS)
      .map(lyricWordKey)
      .filter(key => key !== '')
      .map(key => ({ key, first: index, index })),
  )
  return language === 'en' ? withNumbers(keyed) : keyed
}

/** Makes one number of each row of number words, so that "two hundred and five" is heard in "205". */
function withNumbers(keyed: readonly KeyedWord[]): readonly KeyedWord[] {
  const kept: KeyedWord[] = []
  for (const [place, word] of keyed.entries()) {
    const last = kept.at(-1)
    if (last?.key === NUMBER && goesOnNumber(keyed, place)) {
      kept[kept.length - 1] = { ...last, index: word.index }
    } else kept.push(isNumberWord(word.key) ? { ...word, key: NUMBER } : word)
  }
  return kept
}

function goesOnNumber(keyed: readonly KeyedWord[], place: number): boolean {
  const [before = '', key = '', next = ''] = [-1, 0, 1].map(step => keyed[place + step]?.key)
  if (isNumberWord(key) || key === 'percent') return true
  return isNumberWord(next) && (key === 'point' || (key === 'and' && BIG_NUMBER_WORDS.includes(before)))
}

function isNumberWord(key: string): boolean {
  return SPOKEN_NUMBER_WORDS.has(key) || /^[0-9]+$/.test(key)
}

/** Pairs the sentence with the first time it is said, when a take says it twice or goes on after it. */
function firstSaying(keys: readonly string[], spoken: readonly string[]) {
  const whole = pairWordKeys(keys, spoken)
  const heard = countHeard(whole)
  for (let length = heard; length < spoken.length; length += 1) {
    const partners = pairWordKeys(keys, spoken.slice(0, length))
    if (countHeard(partners) === heard) return { partners, heard }
  }
  return { partners: whole, heard }
}

function countHeard(partners: readonly (number | undefined)[]): number {
  return partners.filter(partner => partner !== undefined).length
}

/** Which spoken word ends the sentence, also where its last words were misheard. */
function sentenceEnd(
  partners: readonly (number | undefined)[],
  spoken: readonly KeyedWord[],
  heardWords: readonly HeardWord[],
): number | undefined {
  const last = partners.findLastIndex(partner => partner !== undefined)
  let end = partners[last]
  if (end === undefined || last < partners.length - LAST_WORDS_LOOKED_FOR) return undefined
  const mayFollow = (place: number) => {
    const [word, next] = [spoken[place], spoken[place + 1]]
    if (!word || !next) return false
    return (
      next.first === word.index ||
      pauseBetween(heardWords, word.index, next.first) <= MISHEARD_FOLLOWS_WITHIN_SECONDS
    )
  }
  for (let missing = partners.length - 1 - last; missing > 0 && mayFollow(end); missing -= 1) end += 1
  while (spoken[end + 1]?.first === spoken[end]?.index) end += 1
  return end
}

function pauseBetween(heardWords: readonly HeardWord[], one: number, next: number): number {
  return (heardWords[next]?.start ?? 0) - (heardWords[one]?.end ?? 0)
}

/** A little after a heard word, but not into the next one. */
function cutAfter(heardWords: readonly HeardWord[], index: number): number {
  const end = heardWords[index]?.end ?? 0
  const next = heardWords[index + 1]?.start ?? Number.POSITIVE_INFINITY
  return Math.max(end, Math.min(end + TAIL_KEPT_SECONDS, next))
}
