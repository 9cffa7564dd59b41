import { fieldsOf, typedText } from '@vellora/records/core/parsed.ts'
import { forgotPasswordUrl } from '../../session/forgot-password.ts'
import type { SessionKeeper } from '../../session/session-keeper.ts'
import { FORGOT_PASSWORD_CHANNEL, SESSION_CHANNELS } from '../../session/window-calls.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

/** Lets the window sign in, sign up and sign out, and pushes who is signed in. */
export function serveSession(link: WindowLink, keeper: SessionKeeper): void {
  link.handleWindowCalls(sessionHandlers(keeper))
  keeper.onChange(state => link.tellEveryWindow(SESSION_CHANNELS.changed, state))
}

export function sessionHandlers(keeper: SessionKeeper): WindowHandlers {
  return handlersOf(SESSION_CHANNELS, {
    state: keeper.state,
    signIn: typed => {
      const { login, password } = fieldsOf(typed)
      return keeper.signIn({ login: typedText(login), password: typedText(password) })
    },
    signUp: typed => {
      const { username, email, password, invitation } = fieldsOf(typed)
      return keeper.signUp({
        username: typedText(username),
        email: typedText(email),
        password: typedText(password),
        invitation: typedText(invitation),
      })
    },
    signUpOpen: keeper.signUpOpen,
    signOut: keeper.signOut,
    retry: keeper.retry,
  })
}

/** Opens the online service's page for a forgotten password. Answers no when there is no online service. */
export function serveForgotPassword(
  link: WindowLink,
  onlineAddress: string | undefined,
  openAddress: (address: string) => Promise<void>,
): void {
  async function forgotPassword() {
    const address = forgotPasswordUrl(onlineAddress)
    if (address === undefined) return false
    await openAddress(address)
    return true
  }
  link.handleWindowCalls(handlersOf({ forgotPassword: FORGOT_PASSWORD_CHANNEL }, { forgotPassword }))
}
