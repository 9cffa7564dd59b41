import type { SessionKeeper } from '../../session/session-keeper.ts'
import { serveForgotPassword, serveSession } from '../handlers/session.ts'
import type { WiringContext } from './context.ts'

export function wireSession({ runtime, link, session, onlineOrigin, atQuit }: WiringContext): void {
  const { open, endPages } = runtime.addresses
  serveSession(link, session)
  serveForgotPassword(link, onlineOrigin, open)
  if (!endPages) return
  whenPersonLeaves(session, () => void endPages())
  atQuit(endPages)
}

/** Also for whoever signs in over another person. While the online service can't be reached, nobody has left. */
export function whenPersonLeaves(session: Pick<SessionKeeper, 'onChange'>, left: () => void): void {
  let personId: string | undefined
  session.onChange(state => {
    if (state.phase !== 'signed_in' && state.phase !== 'signed_out') return
    const next = state.phase === 'signed_in' ? state.user.id : undefined
    if (personId !== undefined && personId !== next) left()
    personId = next
  })
}
