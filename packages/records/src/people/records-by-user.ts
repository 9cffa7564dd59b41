import { fieldsOf } from '../core/parsed.ts'

/** What a file of this Computer keeps for each person, by user id. */
export type RecordsByUser<Kept> = Readonly<Record<string, Kept>>

/** Reads such a file; what does not read is left out. */
export function parseRecordsByUser<Kept>(
  stored: unknown,
  parse: (value: unknown) => Kept | undefined,
): RecordsByUser<Kept> {
  const entries = Object.entries(fieldsOf(stored)).flatMap(([userId, value]) => {
    const kept = parse(value)
    return kept === undefined ? [] : [[userId, kept] as const]
  })
  return Object.fromEntries(entries)
}

/** The same records with one person's replaced. */
export function withUserRecord<Kept>(
  records: RecordsByUser<Kept>,
  userId: string,
  kept: Kept,
): RecordsByUser<Kept> {
  return { ...records, [userId]: kept }
}
