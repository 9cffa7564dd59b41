import { rounded } from '../core/rounding.ts'
import { writtenWords } from '../core/text-words.ts'
import { t } from '../core/words.ts'

export const HEYGEN_USD_PER_SECOND = 0.0805
/** The length of a video whose step says none, and the longest that one may ask for. */
export const DEFAULT_HEYGEN_SECONDS = 60
export const HEYGEN_SECONDS_MAX = 1800

const HEYGEN_WORDS_PER_SECOND = 2.5

export function heygenCost(seconds: number): number {
  return rounded(Math.max(0, seconds) * HEYGEN_USD_PER_SECOND)
}

export function heygenJobWords(seconds: number): string {
  return t('A presenter video of about {seconds} {unit}', {
    seconds,
    unit: seconds === 1 ? t('second') : t('seconds'),
  })
}

/** How long a presenter speaks a script, guessed from its words. */
export function heygenSecondsOf(script: string): number {
  const words = writtenWords(script).length
  return Math.max(1, Math.ceil(words / HEYGEN_WORDS_PER_SECOND))
}
