import { isBoolean, isRecord, isTime } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { type Read, readable, readerOf } from '../core/shape.ts'

/** A Member's request, from their phone, that their Computer makes a Post. */
const readPhoneStart = readerOf({
  pageId: isRecordId,
  postId: isRecordId,
  askedAt: isTime,
  /** Whether they said OK to its cost; until then the phone waits for the cost. */
  ok: isBoolean,
})
export type PhoneStart = Read<typeof readPhoneStart>

/** What the phone shows in place of a cost that its OK would not hold for any more. */
export const COST_MAY_HAVE_CHANGED = 'Its cost may have changed. Start it again to see it.'

/** The requests in an answer, without malformed ones; null when it is no list. */
export function readComputerPhoneStarts(body: unknown): readonly PhoneStart[] | null {
  return isRecord(body) && Array.isArray(body.asks) ? readable(body.asks, readPhoneStart) : null
}
