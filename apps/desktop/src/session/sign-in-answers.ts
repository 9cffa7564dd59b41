import { fieldsOf, isOneOf, isText } from '@vellora/records/core/parsed.ts'
import { INVITATION_REFUSAL_REASONS, type SignInFailure } from '@vellora/records/people/session-state.ts'
import { DISK_FULL } from './failure-sentences.ts'
import type { OnlineAnswer, OnlineAnswered } from './online-service.ts'
import { type NewSession, readWho } from './stored-session.ts'

/** A failure nobody expects carries a reason for the log. */
export type Refused = { readonly ok: false; readonly failure: SignInFailure; readonly reason?: string }

const USUAL_WAIT_SECONDS = 60

export function readSignInAnswer(
  answer: OnlineAnswer,
): { readonly ok: true; readonly value: NewSession } | Refused {
  if (answer.kind === 'no_answer') return unreachable(answer.reason)
  const { status, body } = answer
  const { error, token } = fieldsOf(body)
  if (status === 401 && error === 'invalid_credentials') return refused({ kind: 'wrong_login' })
  if (status === 403 && error === 'email_not_confirmed') return refused({ kind: 'email_not_confirmed' })
  if (status === 429) return tooMany(answer)
  if (status === DISK_FULL) return refused({ kind: 'disk_full' })
  const who = status === 201 ? readWho(body) : undefined
  return who && isText(token) ? { ok: true, value: { ...who, token } } : unreachable(notExpected(status))
}

export function readSignUpAnswer(answer: OnlineAnswer): { readonly ok: true } | Refused {
  if (answer.kind === 'no_answer') return unreachable(answer.reason)
  const { status, body } = answer
  const { error, reason } = fieldsOf(body)
  if (status === 202) return { ok: true }
  if (status === 429) return tooMany(answer)
  if (status === DISK_FULL) return refused({ kind: 'disk_full' })
  if (status === 409 && error === 'taken') return refused({ kind: 'taken' })
  if (status === 403 && error === 'invitation_required') {
    return refused({ kind: 'invitation_refused', reason: 'required' })
  }
  if (status === 403 && error === 'invitation_refused' && isOneOf(INVITATION_REFUSAL_REASONS, reason)) {
    return refused({ kind: 'invitation_refused', reason })
  }
  return unreachable(`the online service answered ${status}`)
}

export function notExpected(status: number): string {
  return `the online service answered ${status}, not a Session`
}

function tooMany({ retryAfter }: OnlineAnswered): Refused {
  return refused({ kind: 'too_many_attempts', retryAfterSeconds: secondsIn(retryAfter) })
}

function refused(failure: SignInFailure): Refused {
  return { ok: false, failure }
}

function unreachable(reason: string): Refused {
  return { ok: false, failure: { kind: 'unreachable' }, reason }
}

/** The header may hold a date as well. */
function secondsIn(retryAfter: string | null): number {
  const seconds = Number(retryAfter)
  return Number.isFinite(seconds) && seconds > 0 ? seconds : USUAL_WAIT_SECONDS
}
