import { isRecord, isText } from '../../core/parsed.ts'
import { parseRecordsByUser, type RecordsByUser, withUserRecord } from '../../people/records-by-user.ts'

const LONGEST_ID = 40
const MOST_GUIDES_KEPT = 100

/** Which guides have opened for a person, first seen first, and whether they open by themselves. */
export type GuideRecord = { readonly seen: readonly string[]; readonly showOnNewScreens: boolean }

export function parseGuideRecord(value: unknown): GuideRecord | undefined {
  if (!isRecord(value)) return undefined
  const stored: readonly unknown[] = Array.isArray(value.seen) ? value.seen : []
  const ids = new Set(stored.filter(id => isText(id)).filter(id => id.length <= LONGEST_ID))
  return {
    seen: [...ids].slice(0, MOST_GUIDES_KEPT),
    showOnNewScreens: value.showOnNewScreens !== false,
  }
}

export function parseGuideRecords(stored: unknown): RecordsByUser<GuideRecord> {
  return parseRecordsByUser(stored, parseGuideRecord)
}

export function withGuideRecord(
  records: RecordsByUser<GuideRecord>,
  userId: string,
  record: GuideRecord,
): RecordsByUser<GuideRecord> {
  return withUserRecord(records, userId, record)
}
