import type {
  SessionState,
  SignInResult,
  TypedSignIn,
  TypedSignUp,
} from '@vellora/records/people/session-state.ts'
import { call, push } from '@vellora/records/window/window-call.ts'

/** The window's calls about who is signed in on this Computer. */
export const SESSION_CHANNELS = {
  state: call<[], SessionState>('session:state'),
  changed: push<SessionState>('session:changed'),
  signIn: call<[typed: TypedSignIn], SignInResult>('session:sign-in'),
  signUp: call<[typed: TypedSignUp], SignInResult>('session:sign-up'),
  /** Whether a person may sign up without an Invitation. */
  signUpOpen: call<[], boolean>('session:sign-up-open'),
  signOut: call<[], void>('session:sign-out'),
  retry: call<[], void>('session:retry'),
}

/**
 * The window's call that opens the page for a forgotten password. Answers false in a build without an online
 * service.
 */
export const FORGOT_PASSWORD_CHANNEL = call<[], boolean>('session:forgot-password')
