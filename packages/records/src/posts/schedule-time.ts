import { MINUTE_MS, readIsoTime } from '../core/calendar-days.ts'
import { type ReadResult, unreadable } from '../core/parsed.ts'
import { t } from '../core/words.ts'

/** How far ahead the time lies that is offered first. */
export const SCHEDULE_DEFAULT_LEAD_MS = 30 * MINUTE_MS

export const SCHEDULE_PASSED = 'That time has passed. Pick a later one.'

/** The time that a person picked for a Post, when it lies ahead. */
export function readScheduleAt(typed: unknown, now: number): ReadResult<string> {
  const moment = readIsoTime(typed)
  if (moment === undefined) {
    return unreadable(t('The time to schedule the Post for is not a time (an ISO 8601 time in UTC).'))
  }
  return moment > now ? { ok: true, value: new Date(moment).toISOString() } : unreadable(t(SCHEDULE_PASSED))
}
