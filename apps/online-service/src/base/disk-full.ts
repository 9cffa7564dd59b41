import { isRecord } from '@vellora/records/core/parsed.ts'

const FULL_CODES: readonly unknown[] = ['ENOSPC', 'EDQUOT', 'EFBIG']
/** SQLITE_FULL, and SQLITE_IOERR_WRITE, which is what SQLite makes of a used-up quota. */
const SQLITE_FULL_CODES: readonly unknown[] = [13, 778]

/** Whether something was not written because there is no room for it. */
export function isDiskFull(error: unknown): boolean {
  return isRecord(error) && (FULL_CODES.includes(error.code) || SQLITE_FULL_CODES.includes(error.errcode))
}

/** What the log says of a failure. A full disk fails many calls in the same way, and the log may lie on it. */
export function forLog(error: unknown): unknown {
  return isDiskFull(error) && error instanceof Error ? error.message : error
}
