import { lyricDirection } from '../../text-style/reading-direction.ts'
import type { TimeStretch } from '../../timings/time-stretches.ts'
import type { HeardWord } from '../../timings/word-timings.ts'
import { type CloudBlock, type CloudSide, fitBlock, type TextMeasure } from './word-cloud-layout.ts'
import type { WordCloudRules } from './word-cloud-rules.ts'
import type { WordCloudFont } from './word-cloud-widths.ts'
import { cleanCloudWord, findQuote, guessKeys, pagesOf, stripLetters } from './word-cloud-words.ts'

/** What a script says of its narration's words. */
export type CloudScript = {
  readonly keyWords?: readonly string[]
  /** The one word of the Reel that flickers. */
  readonly keyWord?: string
  readonly quote?: string
}

/** A spoken word as it is drawn. */
export type CloudWord = {
  readonly spoken: HeardWord
  /** Cleaned; empty when there is nothing to draw. */
  readonly text: string
  /** The text with the quotation marks that go with it. */
  readonly shown: string
  readonly style: CloudStyle
  readonly role: keyof WordCloudRules['roles']
  readonly flickers: boolean
  readonly endsQuote: boolean
}
export type CloudStyle = 'plain' | 'gold' | 'serif' | 'quote'

/** Words that are seen together, until the next page or shot. */
export type CloudPage = {
  readonly words: readonly CloudWord[]
  readonly block: CloudBlock
  readonly end: number
}

export const MAIN_FONT = 'arial-black'
export const FONT_OF_STYLE: Readonly<Record<CloudStyle, WordCloudFont>> = {
  plain: MAIN_FONT,
  gold: MAIN_FONT,
  serif: 'georgia-bold-italic',
  quote: 'georgia-bold-italic',
}

/** A word belongs to the shot that it starts in, counted this much early. */
const EARLY = 0.05
const ONE_BLOCK_WORDS = 20
const PAGE_WORDS = 14
const FILLER_LETTERS = 2

/** The places of the words that a shot shows. */
export function wordsOfShot(words: readonly HeardWord[], { start, end }: TimeStretch): readonly number[] {
  return [...words.keys()].filter(place => {
    const spoken = words[place]?.start ?? 0
    return spoken >= start - EARLY && spoken < end - EARLY
  })
}

/** The words of every shot, in the style that the script and the shots before give them. */
export function styledShots(
  words: readonly HeardWord[],
  shots: readonly TimeStretch[],
  rules: WordCloudRules,
  { keyWords = [], keyWord = '', quote }: CloudScript,
): readonly (readonly CloudWord[])[] {
  const scriptKeys = new Set(keyWords.map(cleanCloudWord))
  const reelKey = cleanCloudWord(keyWord)
  const quoted = findQuote(words, quote)
  const { open, close } = rules.quoteMarks
  let accents = 0
  let hasFlickered = false

  return shots.map(shot => {
    const places = wordsOfShot(words, shot)
    const texts = places.map(place => cleanCloudWord(words[place]?.word ?? ''))
    const named = new Set(texts.filter(text => text !== '' && scriptKeys.has(text)))
    const keys = named.size > 0 ? named : guessKeys(texts, rules)
    const accented = texts.find(
      (text, index) => keys.has(text) && text !== reelKey && !quoted.includes(places[index] ?? -1),
    )
    const accent = accents % 2 === 0 ? 'gold' : 'serif'
    if (accented !== undefined) accents++

    return places.flatMap((place, index) => {
      const spoken = words[place]
      const text = texts[index] ?? ''
      if (!spoken) return []
      const shown = inMarks(text, place === quoted[0] ? open : '', place === quoted.at(-1) ? close : '')
      const flickers = !hasFlickered && reelKey !== '' && stripLetters(shown, open + close) === reelKey
      hasFlickered ||= flickers
      return {
        spoken,
        text,
        shown,
        style: quoted.includes(place) ? 'quote' : text === accented ? accent : 'plain',
        role: keys.has(text) ? 'key' : isFiller(text, rules) ? 'filler' : 'normal',
        flickers,
        endsQuote: place === quoted.at(-1),
      }
    })
  })
}

/** Lays out what a shot shows: all of it at once, or in pages when there are many words. A quote is not torn. */
export function pagesOfShot(
  words: readonly CloudWord[],
  shot: TimeStretch,
  side: CloudSide,
  rules: WordCloudRules,
  measure: TextMeasure,
): readonly CloudPage[] {
  const drawn = [...words.keys()].filter(place => words[place]?.text !== '')
  const spoken = words.map(word => word.spoken.word)
  const pages = aroundQuote(drawn, words)
    .flatMap(places => pagesOf(places, spoken, pageCount(places)))
    .map(places => places.flatMap(place => words[place] ?? []))
  return pages.map((page, index) => {
    const tokens = page.map(({ shown, style, role }) => ({
      text: shown,
      role: rules.roles[role],
      font: FONT_OF_STYLE[style],
    }))
    const next = pages[index + 1]?.[0]?.spoken
    return {
      words: page,
      block: fitBlock(tokens, side, rules, measure),
      end: next ? Math.max(next.start, shot.start) : shot.end,
    }
  })
}

function pageCount({ length }: readonly number[]): number {
  return length > ONE_BLOCK_WORDS ? Math.ceil(length / PAGE_WORDS) : 1
}

/** The places of a long shot's words before, in and after a quote that fits on a page. */
function aroundQuote(drawn: readonly number[], words: readonly CloudWord[]): readonly (readonly number[])[] {
  const isQuoted = (place: number) => words[place]?.style === 'quote'
  const [from, to] = [drawn.findIndex(isQuoted), drawn.findLastIndex(isQuoted) + 1]
  if (pageCount(drawn) === 1 || from < 0 || pageCount(drawn.slice(from, to)) > 1) return [drawn]
  return [drawn.slice(0, from), drawn.slice(from, to), drawn.slice(to)]
}

/** A subtitle runs from the left, where a quote in Hebrew ends. */
function inMarks(text: string, open: string, close: string): string {
  return lyricDirection(text) === 'rtl' ? close + text + open : open + text + close
}

function isFiller(text: string, { stopwords }: WordCloudRules): boolean {
  return stopwords.has(text) || [...text].length <= FILLER_LETTERS
}
