import { fieldsOf } from '@vellora/records/core/parsed.ts'

type Named = { readonly name: string }

export const TRY_AGAIN_OR_UPDATE = 'Try again; if it keeps happening, update Vellora.'

/** Why a sign-in stopped, in the words of its failures. */
export const signInWhy = {
  notFound: () => 'Its sign-in page could not be found.',
  notItsOwn: ({ name }: Named) => `The sign-in that answered was not ${name}'s own, so Vellora stopped.`,
  noSafetyCheck: () => 'Its sign-in is missing a safety check that Vellora needs.',
  unsafeAddress: () => 'Its sign-in pointed Vellora to an address that is not safe to use.',
  wouldNotTakeVellora: ({ name }: Named) => `${name} would not accept Vellora.`,
  unusableAnswer: () => 'Its answer was not one this version of Vellora can use.',
}
export type SignInWhy = keyof typeof signInWhy

/** A sign-in that did not work. Its message is for the Member, the detail for the log. */
class SignInError extends Error {
  readonly detail: string

  constructor(message: string, detail: string, cause: unknown) {
    super(message, { cause })
    this.detail = detail
  }
}

export function signInError(message: string, detail: string, cause?: unknown): Error {
  return new SignInError(message, detail, cause)
}

/** Only the tool can mend it. */
export function stoppedSignIn(account: Named, why: SignInWhy, detail: string, cause?: unknown): Error {
  return turnedAway(account, why, toolMustFixItsSignIn(account), detail, cause)
}

export function signInMayPass(account: Named, why: SignInWhy, detail: string, cause?: unknown): Error {
  return turnedAway(account, why, TRY_AGAIN_OR_UPDATE, detail, cause)
}

export function toolMustFixItsSignIn({ name }: Named): string {
  return `${name} has to fix its sign-in on its side; if this keeps happening, update Vellora.`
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

function turnedAway(account: Named, why: SignInWhy, next: string, detail: string, cause: unknown): Error {
  const sentence = `Vellora could not sign in to ${account.name}. ${signInWhy[why](account)} ${next}`
  return markTurnedAway(signInError(sentence, detail, cause))
}
