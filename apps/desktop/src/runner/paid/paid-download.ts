import { isText } from '@vellora/records/core/parsed.ts'
import { asSentence, type SentenceValues, sentence, sentences } from '@vellora/records/core/sentence.ts'
import { systemClock } from '../../base/clock.ts'
import { troubleOf, troubleSentence } from '../../session/failure-sentences.ts'
import { secureAddress } from '../../session/secure-address.ts'
import { callError, isRetryable } from '../../tool-accounts/mcp-errors.ts'
import { failureText } from '../../tool-accounts/sign-in-errors.ts'

/** The wait before the second try of a download; before the third it is twice as long. */
export const DEFAULT_DOWNLOAD_RETRY_MS = 1000
export const DOWNLOAD_ATTEMPTS = 3
export const DOWNLOAD_TIMEOUT_MS = 120_000

const CHECK_CONNECTION = "Check this computer's internet connection, then try again."

const MIB = 1024 * 1024
/** For audio and video. */
export const DEFAULT_MAX_DOWNLOAD_BYTES = 200 * MIB
export const DEFAULT_MAX_PICTURE_BYTES = 50 * MIB

/** What is downloaded, in the words of every sentence about it. */
export type PaidFile = {
  /** "narration" */
  readonly what: string
  readonly file: {
    /** The content types to take. */
    readonly accepts: RegExp
    /** "audio", "a picture" */
    readonly is: string
  }
}

export type DownloadOptions = {
  readonly stop: AbortSignal
  readonly retryMs: number
  readonly maxBytes: number
}

type Bytes = Uint8Array<ArrayBuffer>

/** Fetches what a paid job made, from an address that its tool gave. */
export async function download(
  paid: PaidFile,
  account: { readonly name: string },
  address: string,
  options: DownloadOptions,
): Promise<Bytes> {
  const url = secureAddress(account, `address for the ${paid.what}`, address)
  for (let attempt = 1; ; attempt += 1) {
    try {
      return await downloadOnce(paid, url, options)
    } catch (error) {
      if (options.stop.aborted || !isRetryable(error) || attempt === DOWNLOAD_ATTEMPTS) throw error
      await systemClock.wait(options.retryMs * attempt, options.stop)
      options.stop.throwIfAborted()
    }
  }
}

export async function downloadOnce(
  { what, file }: PaidFile,
  url: URL,
  { stop, maxBytes }: Pick<DownloadOptions, 'stop' | 'maxBytes'>,
): Promise<Bytes> {
  const couldNot = sentence('Vellora could not download the {what}.', { what: asSentence(what) })
  const from = `the ${what} from ${url.origin}`
  const signal = AbortSignal.any([stop, AbortSignal.timeout(DOWNLOAD_TIMEOUT_MS)])
  const response = await fetch(url, { redirect: 'error', signal }).catch((cause: unknown) => {
    throw callError(sentences(couldNot, asSentence(CHECK_CONNECTION)), true, {
      detail: `Vellora could not download ${from}: ${failureText(cause)}`,
      cause,
    })
  })
  const { status } = response
  const type = response.headers.get('content-type') ?? ''
  if (!response.ok || !file.accepts.test(type)) await response.body?.cancel()
  if (!response.ok) {
    throw callError(sentences(couldNot, troubleSentence("The tool's file storage", status)), true, {
      retryable: troubleOf(status) === 'busy',
      detail: `${url.origin} answered ${status} when Vellora asked for the ${what}`,
    })
  }
  const wrong = (form: string, values: SentenceValues = {}) =>
    callError(sentence(form, { address: url.origin, ...values }), true, { retryable: false })
  const wanted = asSentence(file.is)
  if (!file.accepts.test(type)) {
    throw isText(type)
      ? wrong('{address} sent {type} instead of {wanted}.', { type, wanted })
      : wrong('{address} sent something of no known type instead of {wanted}.', { wanted })
  }
  const bytes = await readCapped(response, maxBytes).catch((cause: unknown) => {
    throw callError(sentences(couldNot, asSentence('The download broke off. Try again.')), true, {
      detail: `The download of ${from} broke off: ${failureText(cause)}`,
      cause,
    })
  })
  if (!bytes) {
    const values = { most: capWords(maxBytes), what: asSentence(what) }
    throw wrong('{address} sent more than {most} for the {what}, which is not one.', values)
  }
  if (bytes.length === 0) throw wrong('{address} sent an empty file instead of {wanted}.', { wanted })
  return bytes
}

/** A body's bytes, or `undefined` when they are more than allowed. */
export async function readCapped(response: Response, maxBytes: number): Promise<Bytes | undefined> {
  const { body } = response
  if (Number(response.headers.get('content-length')) > maxBytes) {
    await body?.cancel()
    return undefined
  }
  const pieces: Uint8Array[] = []
  let length = 0
  for await (const piece of body ?? []) {
    length += piece.length
    // Leaving the loop ends the download.
    if (length > maxBytes) return undefined
    pieces.push(piece)
  }
  const bytes = new Uint8Array(length)
  pieces.reduce((at, piece) => {
    bytes.set(piece, at)
    return at + piece.length
  }, 0)
  return bytes
}

function capWords(bytes: number): string {
  return bytes >= MIB ? `${Math.round(bytes / MIB)} MB` : `${bytes} bytes`
}
