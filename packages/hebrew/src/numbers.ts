import type { WordTable } from '@vellora/records/core/words.ts'

/** Numbers and lists. */
export const HEBREW_NUMBERS: WordTable = {
  '{amount} {unit}': '\u2066{amount} {unit}\u2069',
  '{names} and {last}': '{names} ו{last}',
  '{count}st': '{count}',
  '{count}nd': '{count}',
  '{count}rd': '{count}',
  '{count}th': '{count}',
}
