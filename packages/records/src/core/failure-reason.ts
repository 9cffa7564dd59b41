import { oneLine } from './line-fitting.ts'
import { isRecord } from './parsed.ts'

export const FAILURE_REASON_MAX = 200

/** The reason in a refused call's answer, when it is a plain sentence that a person may read. */
export function failureReason(body: unknown): string | undefined {
  if (!isRecord(body) || typeof body.reason !== 'string') return undefined
  const reason = oneLine(body.reason)
  const isPlain = reason.length <= FAILURE_REASON_MAX && SENTENCE.test(reason) && !TECHNICAL.test(reason)
  return isPlain ? reason : undefined
}

/** At least two words, and closing punctuation. */
const SENTENCE = /^\p{L}[\p{L}'’-]* [\p{L}\p{N}].*[.!?]$/u

/** Code, addresses, long numbers and names such as some_field. */
const TECHNICAL = /[{}<>[\]\\]|:\/\/|\d{3}|[\p{L}\p{N}_]_[\p{L}\p{N}_]/u
