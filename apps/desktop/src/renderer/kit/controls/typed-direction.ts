import { isHebrewFromLatin } from '@vellora/records/core/has-hebrew.ts'
import { wordsLanguage } from '@vellora/records/core/words.ts'

/** But for a word by itself, which looks the same in both directions and may go on in Hebrew. */
const BEGINS_LATIN = /^(?!\p{Script=Latin}+ ?$)\P{L}*\p{Script=Latin}/u

/**
 * The `dir` of a field that holds this text. The browser gives each line its own direction, and is left to it where one
 * is not Hebrew. An English line would turn around under whoever types a Hebrew word as its second.
 */
export function typedDirection(typed: unknown, dir: string | undefined): string | undefined {
  if (dir === 'ltr' || typeof typed !== 'string') return dir
  const fromLatin = typed.split('\n').filter(line => BEGINS_LATIN.test(line))
  const areHebrew = fromLatin.every(line => isHebrewFromLatin(line, wordsLanguage() === 'he'))
  return fromLatin.length > 0 && areHebrew ? 'rtl' : dir
}
