import type {
  SessionState,
  SignInResult,
  TypedSignIn,
  TypedSignUp,
} from '@vellora/records/people/session-state.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { SESSION_CHANNELS } from '../session/channels.ts'
import { FORGOT_PASSWORD_CHANNEL } from '../session/forgot-password.ts'
import { listener, operation } from './frame.ts'

/** Who is signed in on this Computer. */
export const sessionApi = (host: BridgeHost) => ({
  /** False when this build has no address for the online service. */
  forgotPassword: operation<[], boolean>(host, FORGOT_PASSWORD_CHANNEL),
  state: operation<[], SessionState>(host, SESSION_CHANNELS.state),
  signIn: operation<[typed: TypedSignIn], SignInResult>(host, SESSION_CHANNELS.signIn),
  signUp: operation<[typed: TypedSignUp], SignInResult>(host, SESSION_CHANNELS.signUp),
  /** Whether a person may sign up without an Invitation. */
  signUpOpen: operation<[], boolean>(host, SESSION_CHANNELS.signUpOpen),
  signOut: operation<[], void>(host, SESSION_CHANNELS.signOut),
  retry: operation<[], void>(host, SESSION_CHANNELS.retry),
  onChange: listener<SessionState>(host, SESSION_CHANNELS.changed),
})
