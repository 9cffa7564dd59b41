import { isRecord, isTime } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'

/** A Member's request, from their phone, that their Computer makes a Post. */
export type PhoneStart = {
  readonly pageId: string
  readonly postId: string
  readonly askedAt: string
  /** Whether they said OK to its cost; until then the phone waits for the cost. */
  readonly ok: boolean
}

/** The requests in an answer, without malformed ones; null when it is no list. */
export function readComputerPhoneStarts(body: unknown): readonly PhoneStart[] | null {
  if (!isRecord(body) || !Array.isArray(body.asks)) return null
  return body.asks.flatMap((ask: unknown) => readPhoneStart(ask) ?? [])
}

function readPhoneStart(value: unknown): PhoneStart | undefined {
  if (!isRecord(value)) return undefined
  const { pageId, postId, askedAt, ok } = value
  if (!isRecordId(pageId) || !isRecordId(postId) || !isTime(askedAt) || typeof ok !== 'boolean')
    return undefined
  return { pageId, postId, askedAt, ok }
}
