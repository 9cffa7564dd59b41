/*
 * Turns whatever went wrong in a first-use download into one error type that carries a sentence
 * for the user, a kind, and whether another try is worthwhile. Thrown errors enter through
 * networkFailure, which looks for a stall, then for known signs, and falls back to 'offline'. An
 * HTTP status is first mapped to a kind, from which failure can then make the error. The sentences
 * keep their form and values apart, so that the advice to try again can still be exchanged later.
 */
import { capitalised } from '@vellora/records/core/capitalised.ts'
import {
  asSentence,
  type Sentence,
  type SentenceValues,
  sentence,
  type Wording,
} from '@vellora/records/core/sentence.ts'
import { downloadSizeText } from '@vellora/records/costs/cost-words.ts'
import { WordedError } from '../base/worded-error.ts'

/**
 * A new kind needs a sentence in FORMS, which the Record type enforces, and counts as worth
 * another try unless PERMANENT lists it.
 */
export type DownloadFailureKind =
  | 'offline'
  | 'stalled'
  | 'swapped'
  | 'gone'
  | 'blocked'
  | 'certificate'
  | 'server'
  | 'room'
  | 'cannot-save'
  | 'not-pinned'
  | 'other-system'
  | 'unpack'
  | 'stopped'

/** The kinds that trying again cannot help. */
const PERMANENT: readonly DownloadFailureKind[] = ['gone', 'room', 'not-pinned', 'other-system']

export class FirstUseDownloadError extends WordedError {
  override name = 'FirstUseDownloadError'
  readonly kind: DownloadFailureKind
  readonly permanent: boolean

  constructor(wording: Wording, kind: DownloadFailureKind, options?: { readonly cause?: unknown }) {
    super(wording, options)
    this.kind = kind
    // Derived from the kind, so that the two cannot disagree: 'gone' gives true, 'offline' gives
    // false.
    this.permanent = PERMANENT.includes(kind)
  }
}

/** What is being fetched, as the sentences of its failures name it. */
export type Fetching = {
  /** "the voice" */
  readonly what: string
  readonly stallMs: number
  /**
   * Once this is aborted, an error that has no kind yet is told as 'stopped'.
   */
  readonly signal: AbortSignal
}

/** `{again}` and `{Again}` are the advice to try once more, which differs by where the sentence is shown. */
const FORMS: Readonly<Record<DownloadFailureKind, string>> = {
  offline:
    'Vellora could not get {name}: this computer could not reach the site it comes from, or the connection dropped. Check that it is online, then {again}. What arrived is kept, and the download goes on from there.',
  stalled:
    'Vellora could not get {name}: nothing more arrived for {minutes} minutes, so Vellora stopped it. Check that this computer is online, then {again}. What arrived is kept, and the download goes on from there.',
  swapped:
    'Vellora did not use {name}: what arrived was not the file Vellora expected (its fingerprint did not match), so Vellora threw it away and kept nothing of it. {Again} to fetch it afresh. If this keeps happening, a network that changes what it carries may be the cause.',
  gone: 'Vellora could not get {name}: the site no longer has the file Vellora knows it by. A newer Vellora will know where to find it.',
  blocked:
    'The network refused the download of {name}: a company network or firewall is the usual reason. Ask whoever looks after it to allow the download, then {again}.',
  certificate:
    'The connection for {name} failed a security check, which a company network that inspects traffic often causes. Ask whoever looks after the network to allow the download, then {again}.',
  server:
    'The site {name} comes from had a problem and did not send it. Try again in a few minutes: then {again}.',
  room: 'There is no room left on this computer to keep {name}. Free some space, then {again}.',
  'cannot-save':
    'This computer would not let Vellora save {name}: a security program is the usual reason. Allow Vellora in it, then {again}.',
  'not-pinned':
    'Vellora has no safe way to get {name} yet: the file it would fetch has no fingerprint to check it by, so it fetches nothing. A newer Vellora will have one.',
  'other-system':
    'Vellora cannot get {name} on this computer: it does not come for its system. Nothing was fetched.',
  unpack:
    'Vellora got {name} but could not set it up on this computer: a security program may be blocking it. {Again}; if it keeps failing, allow Vellora in the security program.',
  stopped: 'The download was stopped.',
}

/** What the system says of a failure, in the order in which they are looked for. */
const SIGNS: readonly (readonly [RegExp, DownloadFailureKind])[] = [
  [/ENOSPC|no space left|disk full/i, 'room'],
  [/EACCES|EPERM|EBUSY|EROFS|permission denied|operation not permitted/i, 'cannot-save'],
  [/CERT_|UNABLE_TO_VERIFY|SELF_SIGNED|ERR_SSL|SSL_|certificate/i, 'certificate'],
]

/**
 * Exceptions to the rule in statusFailure, which would otherwise call each of these 4xx codes
 * 'gone', a kind that is permanent.
 */
const STATUS_KINDS: ReadonlyMap<number, DownloadFailureKind> = new Map([
  [401, 'blocked'],
  [403, 'blocked'],
  [407, 'blocked'],
  [451, 'blocked'],
  [408, 'server'],
  [429, 'server'],
])

export function failure(
  kind: DownloadFailureKind,
  { what, stallMs }: Fetching,
  cause?: unknown,
): FirstUseDownloadError {
  // Whole minutes and at least one: 90,000 ms reads as 2, and 1,000 ms as 1 instead of 0.
  const minutes = Math.max(1, Math.round(stallMs / 60_000))
  return new FirstUseDownloadError(worded(FORMS[kind], { name: asSentence(what), minutes }), kind, { cause })
}

/**
 * Has the same kind as a drive that fills up during the writing, but its sentence can name both
 * amounts.
 */
export function notEnoughRoom({ what }: Fetching, needed: number, free: number): FirstUseDownloadError {
  return new FirstUseDownloadError(
    worded(
      'There is not enough room on this computer to get {name}: it needs about {needed} free on the drive Vellora keeps its files on, and {free} is free. Free some space, then {again}.',
      { name: asSentence(what), needed: downloadSizeText(needed), free: downloadSizeText(free) },
    ),
    'room',
  )
}

/** What a request, or the writing of what it brought, failed of. */
export function networkFailure(
  error: unknown,
  fetching: Fetching,
  hasStalled = false,
): FirstUseDownloadError {
  // A stall wins over the error's own words and over an aborted signal, but an error that already
  // has its kind keeps it.
  if (hasStalled && !(error instanceof FirstUseDownloadError)) return failure('stalled', fetching, error)
  return recognisedFailure(error, fetching) ?? failure('offline', fetching, error)
}

/** The failure that an error's code or message stands for, if it is a known one. */
export function recognisedFailure(error: unknown, fetching: Fetching): FirstUseDownloadError | undefined {
  // Comes before the look at the signal: a failure already told as 'swapped' stays that, even if a
  // stop follows.
  if (error instanceof FirstUseDownloadError) return error
  // Comes before the signs, so that whatever error a stop brings about is told as the stop.
  if (fetching.signal.aborted) return failure('stopped', fetching, error)
  const words = wordsOf(error)
  // The first matching row wins: "EACCES: permission denied, open 'certificate.bin'" is
  // 'cannot-save', not 'certificate'.
  const kind = SIGNS.find(([sign]) => sign.test(words))?.[1]
  return kind && failure(kind, fetching, error)
}

export function statusFailure(status: number): DownloadFailureKind {
  // 404 and 418 become 'gone'. Anything outside 400 to 499, such as 503, becomes 'server'.
  return STATUS_KINDS.get(status) ?? (status >= 400 && status < 500 ? 'gone' : 'server')
}

/** Puts other advice in the place of "make this step again": "press Install again". */
export function sayTryAgain({ wording }: FirstUseDownloadError, again: string): Sentence {
  const { form, values } = asSentence(wording)
  return values ? worded(form, values, again) : { form }
}

/** `again` is the advice at the places of a form. */
export function worded(form: string, values: SentenceValues, again = 'make this step again'): Sentence {
  // The advice comes after the spread, so it replaces the advice among the values that sayTryAgain
  // passes on from an earlier sentence.
  return sentence(form, { ...values, again: asSentence(again), Again: asSentence(capitalised(again)) })
}

function wordsOf(error: unknown): string {
  if (!(error instanceof Error)) return String(error)
  // Node's fetch reports a lost connection as "fetch failed" and puts the system's code on the
  // cause, so the cause is asked when the error has no code itself.
  return `${codeOf(error) ?? codeOf(error.cause) ?? ''} ${error.message}`
}

function codeOf(error: unknown): string | undefined {
  // A DOMException, such as that of an abort, has a number as its code, which is passed over.
  return error instanceof Error && 'code' in error && typeof error.code === 'string' ? error.code : undefined
}
