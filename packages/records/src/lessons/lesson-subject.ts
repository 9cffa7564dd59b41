import { plainWords } from '../core/text-words.ts'
import {
  ADDING,
  ANOTHER,
  OWN_AFTER,
  OWN_BEFORE,
  PART_NAMES,
  PREFIX_LETTERS,
  REMOVING,
  SMALL,
  SWAPPING,
  USING,
  WANTING,
} from './lesson-subject-words.ts'

/** How many words after a request ("add") the Part that it names is looked for. */
const WORDS_LOOKED_AT = 7
/** How many words of any kind may stand between "my" and the Part. */
const WORDS_AFTER_OWN = 2

const MARKS = /\p{M}+/gu
const DONT = /(?<![\p{L}\p{N}])don['’]?t(?![\p{L}\p{N}])/gu

/** A Part of a Post that a note names: the Member's own, or another than the Post has. */
export type AskedPart = { readonly own: boolean; readonly another: boolean }

/** Whether a note asks for what a Post is made of, and not for how it is made. */
export function aboutWhatItIsMadeOf(text: string): boolean {
  const words = wordsOf(text)
  const partsAfter = (phrases: typeof ADDING) =>
    phrases.flatMap(phrase => endsOf(phrase, words)).flatMap(end => partAfter(words, end) ?? [])
  return (
    [ADDING, REMOVING, SWAPPING].some(phrases => partsAfter(phrases).length > 0) ||
    partsAfter(USING).some(({ own, another }) => own || another) ||
    partsAfter(WANTING).some(({ another }) => another)
  )
}

/** The Part that the words from a place on lead to. */
export function partAfter(words: readonly string[], position: number): AskedPart | undefined {
  let own = false
  let another = false
  let free = 0
  for (const [index, word] of words.slice(position, position + WORDS_LOOKED_AT).entries()) {
    if (isPartName(word)) {
      const [next = '', second = ''] = words.slice(position + index + 1)
      return {
        own: own || OWN_AFTER.has(next) || OWN_AFTER.has(second),
        another: another || ANOTHER.has(next),
      }
    }
    if (OWN_BEFORE.has(word)) {
      own = true
      free = WORDS_AFTER_OWN
    } else if (ANOTHER.has(word)) another = true
    else if (!SMALL.has(word)) {
      if (free === 0) return undefined
      free -= 1
    }
  }
  return undefined
}

function wordsOf(text: string): readonly string[] {
  return plainWords(text.normalize('NFKD').replace(MARKS, '').toLowerCase().replace(DONT, 'do not'))
}

function endsOf(phrase: readonly string[], words: readonly string[]): readonly number[] {
  return words.flatMap((_, start) =>
    phrase.every((word, index) => words[start + index] === word) ? [start + phrase.length] : [],
  )
}

/** Whether a word names a Part, also behind one or two of the letters that Hebrew sets before a word. */
function isPartName(word: string): boolean {
  return (
    PART_NAMES.has(word) ||
    [1, 2].some(
      length =>
        PART_NAMES.has(word.slice(length)) &&
        [...word.slice(0, length)].every(letter => PREFIX_LETTERS.includes(letter)),
    )
  )
}
