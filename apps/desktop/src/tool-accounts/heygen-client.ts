/*
 * Talks to the HeyGen API with a key and turns failures into errors that say whether an order may
 * have run and whether a repeat makes sense. The operations share `call`, which sends a POST when
 * it is given an order and a GET when it is not. Only an order can leave something done, so a
 * failed read is marked as not having run. `statusError` judges answers by their status, and
 * `notUnderstood` covers JSON that lacks the fields needed. Nothing can be sent before the base
 * address has been found fit for the key.
 */
import {
  type Fields,
  fieldsOf,
  isNotNegative,
  isNumber,
  isOneOf,
  isString,
  isText,
  parsedJson,
} from '@vellora/records/core/parsed.ts'
import { englishText, sentence, type Wording } from '@vellora/records/core/sentence.ts'
import { WordedError } from '../base/worded-error.ts'
import { HEYGEN_API_URL } from './accounts.ts'

export type HeygenList = 'videos' | 'avatars' | 'voices' | 'assets'

/**
 * The optional fields are there only when the answer held them in the expected type.
 */
export type HeygenVideoState = {
  readonly id: string
  readonly status: (typeof VIDEO_STATUSES)[number]
  readonly videoUrl?: string
  readonly failureCode?: string
  readonly failureMessage?: string
  readonly duration?: number
}

/** Every operation fails with a `HeygenError`. */
export type HeygenClient = {
  /** The facts about the key itself. */
  readonly keySelf: () => Promise<unknown>
  /** The account's plan and wallet. */
  readonly me: () => Promise<unknown>
  /** Succeeds when the key may read the list. */
  readonly probe: (list: HeygenList) => Promise<void>
  /**
   * The caller chooses the idempotency key, which is sent as a header and not as part of the body.
   */
  readonly createVideo: (
    body: Fields,
    idempotencyKey: string,
  ) => Promise<{ readonly videoId: string; readonly status: string }>
  readonly getVideo: (videoId: string) => Promise<HeygenVideoState>
}

export type HeygenClientOptions = {
  readonly key: string
  readonly baseUrl?: string | undefined
  readonly fetch?: typeof fetch
  readonly timeoutMs?: number
}

/**
 * `mayHaveRun` and `detail` have no default, so each place that throws must decide them. The
 * constructor fills in the other marks.
 */
type HeygenErrorFacts = {
  readonly mayHaveRun: boolean
  readonly detail: Wording
  readonly retryable?: boolean
  readonly refusedByTool?: boolean
  readonly signInRefused?: boolean
  readonly status?: number
  readonly code?: string | undefined
  readonly retryAfterMs?: number | undefined
}

/**
 * Its presence is what turns a call into a POST.
 */
type Order = { readonly body: Fields; readonly idempotencyKey: string }

export const MISSING_SCOPE_CODE = 'insufficient_api_key_scope'

const DEFAULT_TIMEOUT_MS = 30_000
/**
 * With a 403, these codes blame the key. Any other readable code means that HeyGen refused the
 * order itself.
 */
const KEY_REFUSALS_403 = [MISSING_SCOPE_CODE, 'api_key_required', 'forbidden']
const MOST_RETRY_AFTER_SECONDS = 600
/**
 * Limits what may pass from an answer into an error and the log: 1 to 80 letters, digits,
 * underscores, dots or hyphens. Free text such as "has a space" does not match and is dropped.
 */
const ERROR_CODE = /^[\w.-]{1,80}$/
const VIDEO_STATUSES = ['pending', 'processing', 'completed', 'failed'] as const
const UNREADABLE = 'HeyGen answered in a way Vellora could not read.'

/** Holds nothing of the key, of the request's body or of HeyGen's own message, and so has no cause either. */
export class HeygenError extends WordedError {
  override name = 'HeygenError'
  /** HeyGen may have acted, though no good answer came. */
  readonly mayHaveRun: boolean
  readonly retryable: boolean
  readonly refusedByTool: boolean
  /** Only a new key helps. */
  readonly signInRefused: boolean
  readonly status: number | undefined
  readonly code: string | undefined
  readonly retryAfterMs: number | undefined
  /** The line for the log. */
  readonly detail: string
  /** The same for a person. */
  readonly detailWording: Wording

  constructor(message: string, facts: HeygenErrorFacts) {
    super(message)
    this.mayHaveRun = facts.mayHaveRun
    // The failures in this file that may have run all set `retryable` themselves. The default
    // serves the plain refusals, where both are false.
    this.retryable = facts.retryable ?? facts.mayHaveRun
    this.refusedByTool = facts.refusedByTool ?? false
    this.signInRefused = facts.signInRefused ?? false
    this.status = facts.status
    this.code = facts.code
    this.retryAfterMs = facts.retryAfterMs
    this.detail = englishText(facts.detail)
    this.detailWording = facts.detail
  }
}

export function heygenClient(options: HeygenClientOptions): HeygenClient {
  const { key, baseUrl = HEYGEN_API_URL, fetch = globalThis.fetch, timeoutMs = DEFAULT_TIMEOUT_MS } = options
  // Checked once, when the client is made. The calls below build on this address with fixed path
  // beginnings, so they rely on this check.
  if (!isSafeForKey(baseUrl)) throw new Error('The HeyGen key is only sent to an HTTPS address.')

  async function call(path: string, order?: Order): Promise<unknown> {
    const method = order ? 'POST' : 'GET'
    // Names the call in errors without its query: `/v3/videos?limit=1` becomes "GET /v3/videos".
    const where = `${method} ${path.replace(/\?.*/, '')}`
    const acts = order !== undefined
    // Following a redirect could carry the key and the order to another address, so a redirect
    // fails the call. The time limit runs on while the body is read.
    const response = await fetch(new URL(path, baseUrl), {
      method,
      headers: {
        accept: 'application/json',
        'x-api-key': key,
        ...(order && { 'content-type': 'application/json', 'idempotency-key': order.idempotencyKey }),
      },
      ...(order && { body: JSON.stringify(order.body) }),
      redirect: 'error',
      signal: AbortSignal.timeout(timeoutMs),
    }).catch((error: unknown) => {
      // Only the error's name is used, because its message may quote a header value and so the
      // key.
      const detail = `No answer to ${where} (${error instanceof Error ? error.name : 'failed'}).`
      throw new HeygenError('Vellora could not reach HeyGen.', { mayHaveRun: acts, retryable: true, detail })
    })
    // A body that breaks off is read as empty text, which is not JSON. After a good status it then
    // fails as unreadable; after a bad one only the error code is lost.
    const answer = parsedJson(await response.text().catch(() => ''))
    if (!response.ok) throw statusError(where, acts, response, answer)
    if (answer !== undefined) return answer
    const { status } = response
    const detail = `${where} answered ${status} with a body that was not JSON.`
    // The status was good, so an order may well have gone through. A repeat is therefore not
    // offered, unlike after a lost connection.
    throw new HeygenError(UNREADABLE, { mayHaveRun: acts, retryable: false, status, detail })
  }

  return {
    keySelf: () => call('/v3/api_keys/self'),
    me: () => call('/v3/users/me'),
    // Asks for a single entry and drops it, since only success or failure counts.
    probe: async list => void (await call(`/v3/${list}?limit=1`)),
    async createVideo(body, idempotencyKey) {
      const { video_id: videoId, status } = dataOf(await call('/v3/videos', { body, idempotencyKey }))
      // HeyGen accepted the order but gave no ID to follow it by, so it may have run.
      if (!isText(videoId)) throw notUnderstood('POST /v3/videos', true)
      // A missing status does not fail the order, because the video ID is enough to ask again
      // later.
      return { videoId, status: isString(status) ? status : 'pending' }
    },
    getVideo: async videoId => readVideo(dataOf(await call(`/v3/videos/${encodeURIComponent(videoId)}`))),
  }
}

/**
 * Plain HTTP passes only for the two loopback names, so that the key does not cross a network
 * unencrypted. An address that cannot be parsed gives null and ends as false.
 */
function isSafeForKey(address: string): boolean {
  const url = URL.parse(address)
  if (url?.protocol === 'http:') return url.hostname === '127.0.0.1' || url.hostname === 'localhost'
  return url?.protocol === 'https:'
}

/**
 * The order of the checks matters: the key first, then too many requests, then server faults, and
 * whatever is left is a refusal by the tool. Only a server fault keeps `acts`: a 502 to a POST may
 * have run, while a 502 to a GET has not.
 */
function statusError(
  where: string,
  acts: boolean,
  { status, headers }: Response,
  answer: unknown,
): HeygenError {
  const given = fieldsOf(fieldsOf(answer).error).code
  const code = isString(given) && ERROR_CODE.test(given) ? given : undefined
  const facts = {
    mayHaveRun: false,
    status,
    code,
    detail: sentence('{call} answered {status}.', {
      call: where,
      status: code ? `${status} ${code}` : status,
    }),
  }
  // A 403 without a usable code also counts against the key.
  if (status === 401 || (status === 403 && (code === undefined || KEY_REFUSALS_403.includes(code)))) {
    return new HeygenError('HeyGen did not accept the HeyGen key.', { ...facts, signInRefused: true })
  }
  if (status === 429) {
    const retryAfterMs = retryAfterOf(headers.get('retry-after'))
    return new HeygenError('HeyGen is too busy just now.', { ...facts, retryable: true, retryAfterMs })
  }
  if (status >= 500) {
    return new HeygenError('HeyGen had a problem answering.', { ...facts, mayHaveRun: acts, retryable: true })
  }
  return new HeygenError('HeyGen would not do that.', { ...facts, refusedByTool: true })
}

/**
 * Takes seconds and gives milliseconds: "2.5" becomes 2500, and "900" is capped at 600,000. The
 * date form of the header is not a number and gives undefined.
 */
function retryAfterOf(header: string | null): number | undefined {
  const seconds = header === null ? undefined : Number(header)
  return isNotNegative(seconds) ? Math.min(seconds, MOST_RETRY_AFTER_SECONDS) * 1000 : undefined
}

/**
 * The ID and a known status are required. The other fields are left out when they have the wrong
 * type, so a null `video_url` does not fail the read.
 */
function readVideo(data: Fields): HeygenVideoState {
  const { id, status, video_url: url, failure_code: code, failure_message: message, duration } = data
  if (!isString(id) || !isOneOf(VIDEO_STATUSES, status)) throw notUnderstood('GET /v3/videos/{id}', false)
  return {
    id,
    status,
    ...(isText(url) && { videoUrl: url }),
    ...(isString(code) && { failureCode: code }),
    ...(isString(message) && { failureMessage: message }),
    ...(isNumber(duration) && { duration }),
  }
}

/**
 * An answer without `data` does not throw here. It shows up as missing fields, which the callers
 * check.
 */
function dataOf(answer: unknown): Fields {
  return fieldsOf(fieldsOf(answer).data)
}

/**
 * Names the call but quotes nothing of the body. The error carries no status.
 */
function notUnderstood(where: string, mayHaveRun: boolean): HeygenError {
  const detail = `${where} answered with a body Vellora does not understand.`
  return new HeygenError(UNREADABLE, { mayHaveRun, retryable: false, detail })
}
