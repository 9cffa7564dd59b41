import { fieldsOf, typedText } from '@vellora/records/core/parsed.ts'
import { SESSION_CHANNELS } from '../../session/channels.ts'
import type { SessionKeeper } from '../../session/session-keeper.ts'
import { answeringOnlyTo, type WindowHandlers } from '../window-calls/app-page.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

/** Lets the window sign in, sign up and sign out, and tells it who is signed in. */
export function serveSession(link: WindowLink, keeper: SessionKeeper): void {
  link.handleWindowCalls(sessionHandlers(keeper, link.pageUrl))
  keeper.onChange(state => link.tellEveryWindow(SESSION_CHANNELS.changed, state))
}

export function sessionHandlers(keeper: SessionKeeper, pageUrl: string): WindowHandlers {
  const fromAppPage = answeringOnlyTo(pageUrl)
  return {
    [SESSION_CHANNELS.state]: fromAppPage(keeper.state),
    [SESSION_CHANNELS.signIn]: fromAppPage(typed => {
      const { login, password } = fieldsOf(typed)
      return keeper.signIn({ login: typedText(login), password: typedText(password) })
    }),
    [SESSION_CHANNELS.signUp]: fromAppPage(typed => {
      const { username, email, password, invitation } = fieldsOf(typed)
      return keeper.signUp({
        username: typedText(username),
        email: typedText(email),
        password: typedText(password),
        invitation: typedText(invitation),
      })
    }),
    [SESSION_CHANNELS.signUpOpen]: fromAppPage(keeper.signUpOpen),
    [SESSION_CHANNELS.signOut]: fromAppPage(keeper.signOut),
    [SESSION_CHANNELS.retry]: fromAppPage(keeper.retry),
  }
}
