import { hasCode } from '../base/error-code.ts'
import { describeFailure } from './describe-failure.ts'
import { LibraryCacheError } from './library-cache-error.ts'

// The window's translations know these sentences by their form: keep it when a word changes.

export type Trouble = 'busy' | 'gone' | 'refused' | 'unknown'

/** Statuses that pass by themselves. */
export const PASSES_WITH_A_WAIT: readonly number[] = [
  408, 429, 502, 503, 504, 507, 520, 521, 522, 523, 524, 525, 526, 527,
]

export const DISK_FULL = 507

export const SOMETHING_WENT_WRONG =
  "Something went wrong on Vellora's online service, and trying again will not fix it."

export function troubleOf(status: number): Trouble {
  if (status >= 500 || status === 408 || status === 429) return 'busy'
  if (status === 404 || status === 410) return 'gone'
  return status >= 400 ? 'refused' : 'unknown'
}

export function retryCanHelp(status: number): boolean {
  return PASSES_WITH_A_WAIT.includes(status)
}

/** What a service's status means for a person, and what to do. */
export function troubleSentence(service: string, status: number, busyName = service): string {
  if (status === DISK_FULL) return `${busyName} has no room left on its disk. Try again later.`
  const sentences: Readonly<Record<Trouble, string>> = {
    busy: `${busyName} is busy. Try again in a minute.`,
    gone: `${service} could not find it, so it may have been deleted. Look at it again.`,
    refused: `${service} did not accept that. Look at it again, then try once more.`,
    unknown: `${service} answered in a way this version of Vellora does not know. Try again; if it keeps happening, update Vellora.`,
  }
  return sentences[troubleOf(status)]
}

export function onlineSentence(status: number): string {
  return troubleSentence('The online service', status, "Vellora's online service")
}

/** The failure of a call that the online service answered with a status its caller does not read. */
export function onlineAnswered(
  status: number,
  what: string,
  retryable = false,
  detail?: string,
  reason?: string,
): LibraryCacheError {
  const isBroken = status >= 500 && !retryCanHelp(status)
  return troubleError({
    sentence: isBroken ? (reason ?? SOMETHING_WENT_WRONG) : onlineSentence(status),
    who: 'the online service',
    status,
    what,
    retryable,
    detail,
    tryAgainHelps: retryable && !isBroken,
  })
}

/** The failure of a call that a storage server refused. `storage` begins a sentence: "The Library's storage". */
export function storageAnswered(
  storage: string,
  status: number,
  what: string,
  retryable = false,
  detail?: string,
): LibraryCacheError {
  const sentence = troubleSentence(storage, status)
  return troubleError({ sentence, who: storage, status, what, retryable, detail })
}

/** The sentence for a failure on this computer that nobody worded. `what` follows "could not". */
export function unforeseenSentence(what: string, error: unknown): string {
  return hasCode(error, 'ENOSPC', 'EDQUOT')
    ? `Vellora could not ${what}. There is no room left on this computer's disk. Free some space, then try again.`
    : `Vellora could not ${what}: ${describeFailure(error)}`
}

/** The failure of a call that got no answer. */
export function couldNotReach(
  what: string,
  reason: string,
  service = 'the online service',
): LibraryCacheError {
  return new LibraryCacheError(
    `Vellora could not reach ${service} to ${what}. Check this computer's internet connection, then try again.`,
    true,
    { detail: reason },
  )
}

export type AnsweredTrouble = {
  readonly sentence: string
  readonly who: string
  readonly status: number
  readonly what: string
  readonly retryable: boolean
  readonly detail?: string | undefined
  readonly tryAgainHelps?: boolean
}

export function troubleError({
  sentence,
  who,
  status,
  what,
  retryable,
  detail = `${who} answered ${status} when Vellora tried to ${what}`,
  tryAgainHelps = retryable,
}: AnsweredTrouble): LibraryCacheError {
  return new LibraryCacheError(`Vellora could not ${what}. ${sentence}`, retryable, { detail, tryAgainHelps })
}
