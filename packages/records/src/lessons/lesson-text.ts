import { fitLine } from '../core/line-fitting.ts'

export const LESSON_TEXT_MOST = 400

/** Line breaks, controls and direction marks, which may not stand in a Lesson. */
const BREAKS = /[\p{Cc}\u2028-\u202E\u2066-\u2069]+/gu
const NO_LETTER_OR_NUMBER = /[^\p{L}\p{N}]+/gu
const MARKS = /\p{M}+/gu

/** A text made fit to be a Lesson: one line that is not too long. */
export function lessonText(text: string): string {
  return fitLine(text.replace(BREAKS, ' '), LESSON_TEXT_MOST)
}

/** A stored key that texts with the same words share, whatever their case and punctuation. */
export function lessonWordsKey(prefix: string, text: string): string {
  return `${prefix} ${hashOf(wordsOf(text)).toString(16).padStart(14, '0')}`
}

export function hasWords(text: string): boolean {
  return wordsOf(text) !== ''
}

export function sameWords(one: string, other: string): boolean {
  return wordsOf(one) === wordsOf(other)
}

/** Whether two texts say the same, accents aside. */
export function lessonsSayTheSame(one: string, other: string): boolean {
  if (one === other) return true
  const meaning = meaningOf(one)
  return meaning !== '' && meaning === meaningOf(other)
}

function wordsOf(text: string): string {
  return text.toLowerCase().replace(NO_LETTER_OR_NUMBER, ' ').trim()
}

function meaningOf(text: string): string {
  return wordsOf(text.normalize('NFKD').replace(MARKS, ''))
}

/** The cyrb53 hash with seed 0. Stored keys rest on it. */
function hashOf(text: string): number {
  let high = 0xdeadbeef
  let low = 0x41c6ce57
  for (let place = 0; place < text.length; place += 1) {
    const unit = text.charCodeAt(place)
    high = Math.imul(high ^ unit, 2654435761)
    low = Math.imul(low ^ unit, 1597334677)
  }
  high = Math.imul(high ^ (high >>> 16), 2246822507) ^ Math.imul(low ^ (low >>> 13), 3266489909)
  low = Math.imul(low ^ (low >>> 16), 2246822507) ^ Math.imul(high ^ (high >>> 13), 3266489909)
  return (low & 0x1fffff) * 2 ** 32 + (high >>> 0)
}
