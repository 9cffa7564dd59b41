import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { type Sentence, sentence, sentences, type Wording } from '@vellora/records/core/sentence.ts'
import { WordedError } from '../base/worded-error.ts'
import { couldNot } from '../session/failure-sentences.ts'

type Named = { readonly name: string }

const TRY_AGAIN_OR_UPDATE = 'Try again; if it keeps happening, update Vellora.'

/** Why a sign-in stopped, in the words of its failures. */
const signInWhy = {
  notFound: () => 'Its sign-in page could not be found.',
  notItsOwn: (name: string) =>
    sentence("The sign-in that answered was not {name}'s own, so Vellora stopped.", { name }),
  noSafetyCheck: () => 'Its sign-in is missing a safety check that Vellora needs.',
  unsafeAddress: () => 'Its sign-in pointed Vellora to an address that is not safe to use.',
  wouldNotTakeVellora: (name: string) => sentence('{name} would not accept Vellora.', { name }),
  unusableAnswer: () => 'Its answer was not one this version of Vellora can use.',
}
type SignInWhy = keyof typeof signInWhy

/** A sign-in that did not work. Its message is for the Member, the detail for the log. */
class SignInError extends WordedError {
  readonly detail: string

  constructor(wording: Wording, detail: string, cause: unknown) {
    super(wording, { cause })
    this.detail = detail
  }
}

export function signInError(wording: Wording, detail: string, cause?: unknown): Error {
  return new SignInError(wording, detail, cause)
}

/** Only the tool can mend it. */
export function stoppedSignIn(account: Named, why: SignInWhy, detail: string, cause?: unknown): Error {
  return turnedAway(account, why, toolMustFixItsSignIn(account.name), detail, cause)
}

export function signInMayPass(account: Named, why: SignInWhy, detail: string, cause?: unknown): Error {
  return turnedAway(account, why, TRY_AGAIN_OR_UPDATE, detail, cause)
}

export function couldNotSignIn(name: string, why: Wording): Sentence {
  return couldNot(sentence('sign in to {name}', { name }), why)
}

/** Marks that the tool turned Vellora away: a step that can also be made free of charge is then made so. */
export function markTurnedAway<Failure extends Error>(error: Failure): Failure {
  return Object.assign(error, { turnedAway: true })
}

export function wasTurnedAway(error: unknown): boolean {
  return fieldsOf(error).turnedAway === true
}

/** An error and what caused it in one line. */
export function failureText(error: unknown): string {
  if (!(error instanceof Error)) return String(error)
  return error.cause instanceof Error ? `${error.message}: ${error.cause.message}` : error.message
}

function toolMustFixItsSignIn(name: string): Sentence {
  const form = '{name} has to fix its sign-in on its side; if this keeps happening, update Vellora.'
  return sentence(form, { name })
}

function turnedAway({ name }: Named, why: SignInWhy, next: Wording, detail: string, cause: unknown): Error {
  const wording = couldNotSignIn(name, sentences(signInWhy[why](name), next))
  return markTurnedAway(signInError(wording, detail, cause))
}
