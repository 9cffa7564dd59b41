import { isText } from '../core/parsed.ts'
import { parseRecordsByUser, type RecordsByUser, withUserRecord } from '../people/records-by-user.ts'

const MOST_BELL_SEEN = 500
const LONGEST_BELL_KEY = 200

/** The keys of the bell entries that a person has seen. */
export type BellSeen = readonly string[]

export function parseBellSeen(value: unknown): BellSeen | undefined {
  if (!Array.isArray(value)) return undefined
  const keys = value.filter(isText).filter(key => key.length <= LONGEST_BELL_KEY)
  return [...new Set(keys)].slice(0, MOST_BELL_SEEN)
}

export function parseBellSeenRecords(stored: unknown): RecordsByUser<BellSeen> {
  return parseRecordsByUser(stored, parseBellSeen)
}

export function withBellSeen(
  records: RecordsByUser<BellSeen>,
  userId: string,
  seen: BellSeen,
): RecordsByUser<BellSeen> {
  return withUserRecord(records, userId, seen)
}
