import { capitalised } from '@vellora/records/core/capitalised.ts'
import { downloadSizeText } from '@vellora/records/costs/cost-words.ts'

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

/** Its message is a whole sentence for a person. */
export class FirstUseDownloadError extends Error {
  override name = 'FirstUseDownloadError'
  readonly kind: DownloadFailureKind
  readonly permanent: boolean

  constructor(message: string, kind: DownloadFailureKind, options?: { readonly cause?: unknown }) {
    super(message, options)
    this.kind = kind
    this.permanent = PERMANENT.includes(kind)
  }
}

/** What is being fetched, as the sentences of its failures name it. */
export type Fetching = {
  /** "the voice" */
  readonly what: string
  readonly stallMs: number
  readonly signal: AbortSignal
}

const SENTENCES: Readonly<Record<DownloadFailureKind, (fetching: Fetching) => string>> = {
  offline: ({ what }) =>
    `Vellora could not get ${what}: this computer could not reach the site it comes from, or the connection dropped. Check that it is online, then make this step again. What arrived is kept, and the download goes on from there.`,
  stalled: ({ what, stallMs }) =>
    `Vellora could not get ${what}: nothing more arrived for ${Math.max(1, Math.round(stallMs / 60_000))} minutes, so Vellora stopped it. Check that this computer is online, then make this step again. What arrived is kept, and the download goes on from there.`,
  swapped: ({ what }) =>
    `Vellora did not use ${what}: what arrived was not the file Vellora expected (its fingerprint did not match), so Vellora threw it away and kept nothing of it. Make this step again to fetch it afresh. If this keeps happening, a network that changes what it carries may be the cause.`,
  gone: ({ what }) =>
    `Vellora could not get ${what}: the site no longer has the file Vellora knows it by. A newer Vellora will know where to find it.`,
  blocked: ({ what }) =>
    `The network refused the download of ${what}: a company network or firewall is the usual reason. Ask whoever looks after it to allow the download, then make this step again.`,
  certificate: ({ what }) =>
    `The connection for ${what} failed a security check, which a company network that inspects traffic often causes. Ask whoever looks after the network to allow the download, then make this step again.`,
  server: ({ what }) =>
    `The site ${what} comes from had a problem and did not send it. Try again in a few minutes: then make this step again.`,
  room: ({ what }) =>
    `There is no room left on this computer to keep ${what}. Free some space, then make this step again.`,
  'cannot-save': ({ what }) =>
    `This computer would not let Vellora save ${what}: a security program is the usual reason. Allow Vellora in it, then make this step again.`,
  'not-pinned': ({ what }) =>
    `Vellora has no safe way to get ${what} yet: the file it would fetch has no fingerprint to check it by, so it fetches nothing. A newer Vellora will have one.`,
  'other-system': ({ what }) =>
    `Vellora cannot get ${what} on this computer: it only comes for Windows so far. Nothing was fetched.`,
  unpack: ({ what }) =>
    `Vellora got ${what} but could not set it up on this computer: a security program may be blocking it. Make this step again; if it keeps failing, allow Vellora in the security program.`,
  stopped: () => 'The download was stopped.',
}

/** What the system says of a failure, in the order in which they are looked for. */
const SIGNS: readonly (readonly [RegExp, DownloadFailureKind])[] = [
  [/ENOSPC|no space left|disk full/i, 'room'],
  [/EACCES|EPERM|EBUSY|EROFS|permission denied|operation not permitted/i, 'cannot-save'],
  [/CERT_|UNABLE_TO_VERIFY|SELF_SIGNED|ERR_SSL|SSL_|certificate/i, 'certificate'],
]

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
  fetching: Fetching,
  cause?: unknown,
): FirstUseDownloadError {
  return new FirstUseDownloadError(SENTENCES[kind](fetching), kind, { cause })
}

export function notEnoughRoom({ what }: Fetching, needed: number, free: number): FirstUseDownloadError {
  return new FirstUseDownloadError(
    `There is not enough room on this computer to get ${what}: it needs about ${downloadSizeText(needed)} free on the drive Vellora keeps its files on, and ${downloadSizeText(free)} is free. Free some space, then make this step again.`,
    'room',
  )
}

/** What a request, or the writing of what it brought, failed of. */
export function networkFailure(
  error: unknown,
  fetching: Fetching,
  hasStalled = false,
): FirstUseDownloadError {
  if (hasStalled && !(error instanceof FirstUseDownloadError)) return failure('stalled', fetching, error)
  return recognisedFailure(error, fetching) ?? failure('offline', fetching, error)
}

/** The failure that an error's code or message stands for, if it is a known one. */
export function recognisedFailure(error: unknown, fetching: Fetching): FirstUseDownloadError | undefined {
  if (error instanceof FirstUseDownloadError) return error
  if (fetching.signal.aborted) return failure('stopped', fetching, error)
  const words = wordsOf(error)
  const kind = SIGNS.find(([sign]) => sign.test(words))?.[1]
  return kind && failure(kind, fetching, error)
}

export function statusFailure(status: number): DownloadFailureKind {
  return STATUS_KINDS.get(status) ?? (status >= 400 && status < 500 ? 'gone' : 'server')
}

/** Puts other advice in the place of "make this step again": "press Install again". */
export function sayTryAgain(message: string, again: string): string {
  return message
    .replace(/\bmake this step again\b/g, () => again)
    .replace(/\bMake this step again\b/g, () => capitalised(again))
}

function wordsOf(error: unknown): string {
  if (!(error instanceof Error)) return String(error)
  return `${codeOf(error) ?? codeOf(error.cause) ?? ''} ${error.message}`
}

function codeOf(error: unknown): string | undefined {
  return error instanceof Error && 'code' in error && typeof error.code === 'string' ? error.code : undefined
}
