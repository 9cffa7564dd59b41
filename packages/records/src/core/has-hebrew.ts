export function hasHebrew(text: string): boolean {
  return /\p{Script=Hebrew}/u.test(text)
}

const BEGINS_LATIN = /^[^\p{L}\u200F]*\p{Script=Latin}/u
const HEBREW_WORDS = /\p{Script=Hebrew}+/gu
const LATIN_WORDS = /\p{Script=Latin}+/gu
/** What a tool said, a path: kept apart from the writing around it, whose language it does not tell. */
const KEPT_APART = /[\u2066-\u2068][^\u2066-\u2069]*\u2069/g

const WORD_JOINER = '\u2060'
/** Prefix letters (in, to, from...) with the hyphen that joins them to a word or name. */
const PREFIX = /(?<![\u0590-\u05FF])([ובלמשהכ]{1,3}-)(?![\s\d\u2060])/g

/** Keeps a prefix on the line of its word, which a browser would part from it. */
export function boundPrefixes(text: string): string {
  return text.replace(PREFIX, `$1${WORD_JOINER}`)
}

/**
 * Whether a line is Hebrew although it begins with a Latin name, which makes browsers take it for English. `isIfHalf`
 * tells of one with as many words of each.
 */
export function isHebrewFromLatin(line: string, isIfHalf = true): boolean {
  const own = line.replace(KEPT_APART, '')
  const count = (words: RegExp) => own.match(words)?.length ?? 0
  const more = count(HEBREW_WORDS) - count(LATIN_WORDS)
  return BEGINS_LATIN.test(line) && hasHebrew(own) && (more > 0 || (more === 0 && isIfHalf))
}
