export function hasHebrew(text: string): boolean {
  return /\p{Script=Hebrew}/u.test(text)
}

const BEGINS_LATIN = /^[^\p{L}\u200F]*\p{Script=Latin}/u
const HEBREW_WORDS = /\p{Script=Hebrew}+/gu
const LATIN_WORDS = /\p{Script=Latin}+/gu

/** Whether a line is Hebrew although it begins with a Latin name, which makes browsers take it for English. */
export function isHebrewFromLatin(line: string): boolean {
  const count = (words: RegExp) => line.match(words)?.length ?? 0
  return BEGINS_LATIN.test(line) && count(HEBREW_WORDS) >= Math.max(1, count(LATIN_WORDS))
}
