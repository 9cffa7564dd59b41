import type { WordTable } from '@vellora/records/core/words.ts'

/** Numbers and lists. */
export const HEBREW_NUMBERS: WordTable = {
  '{amount} {unit}': '\u2066{amount} {unit}\u2069',
  '{value} and {value2}': '{value} ו{value2}',
  '{count}st': '{count}',
  '{count}nd': '{count}',
  '{count}rd': '{count}',
  '{count}th': '{count}',
}
