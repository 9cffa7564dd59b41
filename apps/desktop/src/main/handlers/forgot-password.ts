import { FORGOT_PASSWORD_CHANNEL, forgotPasswordUrl } from '../../session/forgot-password.ts'
import { answeringOnlyTo } from '../window-calls/app-page.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

/** Opens the online service's page for a forgotten password. Answers no when there is no online service. */
export function serveForgotPassword(
  link: WindowLink,
  onlineAddress: string | undefined,
  openAddress: (address: string) => Promise<void>,
): void {
  link.handleWindowCalls({
    [FORGOT_PASSWORD_CHANNEL]: answeringOnlyTo(link.pageUrl)(async () => {
      const address = forgotPasswordUrl(onlineAddress)
      if (address === undefined) return false
      await openAddress(address)
      return true
    }),
  })
}
