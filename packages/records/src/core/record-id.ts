const RECORD_ID = /^[A-Za-z0-9_-]{1,64}$/

/** Whether a text has the one form of ids; such an id is safe in a path and in an address. */
export function isRecordId(value: unknown): value is string {
  return typeof value === 'string' && RECORD_ID.test(value)
}
