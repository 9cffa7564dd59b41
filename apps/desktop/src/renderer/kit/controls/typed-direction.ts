import { isHebrewFromLatin } from '@vellora/records/core/has-hebrew.ts'

/** The `dir` of a field that holds this text. Of several lines, the browser gives each its own direction. */
export function typedDirection(typed: unknown, dir: string | undefined): string | undefined {
  const isLine = typeof typed === 'string' && !typed.includes('\n')
  return dir !== 'ltr' && isLine && isHebrewFromLatin(typed) ? 'rtl' : dir
}
