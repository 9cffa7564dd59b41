import type { ReadResult } from '@vellora/records/core/parsed.ts'

/** What a reader read. Throws what it found wrong, after the words that lead up to it. */
export function usableValue<Value>(read: ReadResult<Value>, lead = ''): Value {
  if (!read.ok) throw new Error(`${lead}${read.problems.join(' ')}`)
  return read.value
}
