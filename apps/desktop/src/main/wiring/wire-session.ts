import { serveForgotPassword, serveSession } from '../handlers/session.ts'
import type { WiringContext } from './context.ts'

export function wireSession({ runtime, link, session, onlineOrigin }: WiringContext): void {
  serveSession(link, session)
  serveForgotPassword(link, onlineOrigin, runtime.addresses.open)
}
