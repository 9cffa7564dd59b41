import { asSentence, englishText, sentence, type Wording } from '@vellora/records/core/sentence.ts'
import { UPLOAD_MIN_PART_BYTES } from '@vellora/records/library/upload.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { couldNotReach, storageAnswered, troubleOf } from '../session/failure-sentences.ts'
import type { PartLink, PartReceipt } from './part-links.ts'

/** How long a part of the smallest size may take. */
export const DEFAULT_PART_TIMEOUT_MS = 5 * 60_000

/** A storage as sentences name it. */
export type Destination = {
  /** After a verb: "to the Library". */
  readonly to: string
  /** At the start of a sentence: "The Library's storage". */
  readonly storage: string
}

export type SendPartOptions = {
  /** The file as sentences name it. */
  readonly name: Wording
  readonly destination: Destination
  readonly timeoutMs: number
  readonly signal?: AbortSignal | undefined
}

const LINK_ENDED = 403
const PIECE_BYTES = 256 * 1024

/** PUTs one part's bytes. Throws the signal's reason when it stops, else a sentence for a person. */
export async function sendPart(
  fetch: typeof globalThis.fetch,
  part: PartLink,
  bytes: Uint8Array<ArrayBuffer>,
  { name, destination: { to, storage }, timeoutMs, signal }: SendPartOptions,
): Promise<PartReceipt> {
  const { partNumber, url } = part
  const ofFile = { part: partNumber, what: asSentence(name) }
  const action = sentence('send part {part} of {what}', ofFile)
  const what = sentence('send part {part} of {what} {to}', { ...ofFile, to: asSentence(to) })
  const timeout = AbortSignal.timeout(timeToSendPart(part, timeoutMs))
  const request: RequestInit & { readonly duplex: 'half' } = {
    method: 'PUT',
    headers: { 'content-length': String(bytes.length) },
    body: piecesOf(bytes),
    duplex: 'half',
    redirect: 'error',
    signal: signal ? AbortSignal.any([signal, timeout]) : timeout,
  }
  const response = await fetch(url, request).catch((error: unknown) => {
    signal?.throwIfAborted()
    const place = storage.replace(/^The /, 'the ')
    // The sentence names the storage already.
    throw couldNotReach(to === `to ${place}` ? action : what, describeFailure(error), place)
  })
  await response.body?.cancel()
  const { status } = response
  if (status === LINK_ENDED || troubleOf(status) === 'busy')
    throw storageAnswered(storage, status, what, true)
  const etag = response.headers.get('etag')?.replace(/^"/, '').replace(/"$/, '')
  if (status === 200 && etag) return { partNumber, etag }
  const noReceipt = status === 200 ? ', with no receipt' : ''
  const detail = `${storage} did not take part ${partNumber} of ${englishText(name)} (it answered ${status}${noReceipt})`
  throw storageAnswered(storage, status, what, false, detail)
}

/** Larger parts have longer. */
export function timeToSendPart({ size }: Pick<PartLink, 'size'>, timeoutMs: number): number {
  return Math.ceil(timeoutMs * Math.max(1, size / UPLOAD_MIN_PART_BYTES))
}

/** Given whole, a part is copied by each request, and the copies pile up in memory. */
function piecesOf(bytes: Uint8Array<ArrayBuffer>): ReadableStream<Uint8Array<ArrayBuffer>> {
  let start = 0
  return new ReadableStream({
    pull(controller) {
      if (start < bytes.length) controller.enqueue(bytes.subarray(start, start + PIECE_BYTES))
      else controller.close()
      start += PIECE_BYTES
    },
  })
}
