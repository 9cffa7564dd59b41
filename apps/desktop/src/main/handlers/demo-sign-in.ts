import type { DemoSignInKeeper } from '../../demo-sign-in/demo-sign-in-keeper.ts'
import { DEMO_SIGN_IN_CHANNELS } from '../../demo-sign-in/window-calls.ts'
import { handlersOf } from '../window-calls/handlers-of.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

/** The keeper validates the arguments. */
export function serveDemoSignIn(link: WindowLink, keeper: DemoSignInKeeper): void {
  link.handleWindowCalls(handlersOf(DEMO_SIGN_IN_CHANNELS, keeper))
}
