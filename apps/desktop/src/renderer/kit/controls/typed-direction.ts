import { isHebrewFromLatin } from '@vellora/records/core/has-hebrew.ts'
import { wordsLanguage } from '@vellora/records/core/words.ts'

/**
 * The `dir` of a field that holds this text. Of several lines, the browser gives each its own direction. An English line
 * would turn around under whoever types a Hebrew word as its second.
 */
export function typedDirection(typed: unknown, dir: string | undefined): string | undefined {
  const isLine = typeof typed === 'string' && !typed.includes('\n')
  return dir !== 'ltr' && isLine && isHebrewFromLatin(typed, wordsLanguage() === 'he') ? 'rtl' : dir
}
