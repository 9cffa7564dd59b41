import { fieldsOf, isText } from '@vellora/records/core/parsed.ts'
import type { Wording } from '@vellora/records/core/sentence.ts'
import { WordedError } from '../base/worded-error.ts'

type CallErrorExtras = {
  /** The same call may work later; so it does, unless this says otherwise, when it may have run. */
  readonly retryable?: boolean
  /** The tool answered, and refused the call itself. */
  readonly refusedByTool?: boolean
  readonly signInRefused?: boolean
  /** The tool's own words. */
  readonly said?: string
  /** What happened, for the log. */
  readonly detail?: string
  readonly cause?: unknown
}

/** A call to an outside tool that did not work. */
class CallError extends WordedError {
  /** The tool may have done its work, and charged for it. */
  readonly mayHaveRun: boolean
  readonly retryable: boolean
  readonly refusedByTool: boolean
  readonly signInRefused: boolean
  readonly said: string | undefined
  readonly detail: string | undefined

  constructor(wording: Wording, mayHaveRun: boolean, extras: CallErrorExtras) {
    super(wording, 'cause' in extras ? { cause: extras.cause } : undefined)
    this.mayHaveRun = mayHaveRun
    this.retryable = extras.retryable ?? mayHaveRun
    this.refusedByTool = extras.refusedByTool ?? false
    this.signInRefused = extras.signInRefused ?? false
    this.said = extras.said
    this.detail = extras.detail
  }
}

export function callError(wording: Wording, mayHaveRun: boolean, extras: CallErrorExtras = {}): Error {
  return new CallError(wording, mayHaveRun, extras)
}

// These take any error: HeyGen's client throws a class of its own, with the same fields.

/** Whether the call surely did not run. */
export function wasRefused(error: unknown): boolean {
  return fieldsOf(error).mayHaveRun === false
}

export function wasRefusedByTool(error: unknown): boolean {
  return fieldsOf(error).refusedByTool === true
}

export function wasSignInRefused(error: unknown): boolean {
  return fieldsOf(error).signInRefused === true
}

export function isRetryable(error: unknown): boolean {
  return fieldsOf(error).retryable === true
}

/** The words with which a tool refused a call. */
export function toolSaid(error: unknown): string | undefined {
  const { said } = fieldsOf(error)
  return wasRefusedByTool(error) && typeof said === 'string' ? said : undefined
}

/** All that an error says, for those who look for words in it. */
export function callTextOf(error: unknown): string {
  const { message, detail } = fieldsOf(error)
  return [message, detail].filter(isText).join(' ')
}
