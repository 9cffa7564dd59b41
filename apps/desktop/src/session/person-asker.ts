import { isNotSignedIn, type OnlineAnswer, type OnlineServiceDeps, onlineService } from './online-service.ts'
import type { SessionKeeper } from './session-keeper.ts'

export type PersonAskerDeps = Omit<OnlineServiceDeps, 'baseUrl'> & {
  /** `undefined` in a build without an online service. */
  readonly baseUrl: string | undefined
  readonly session: Pick<SessionKeeper, 'token' | 'retry'>
}

/** `reason` is for logs only. */
export type PersonAnswer = OnlineAnswer | { readonly kind: 'not_asked'; readonly reason: string }

/**
 * Asks for the keepers of Home, the bell and its pop-ups, which tell and log what fails in their own way; a source asks
 * through `onlineCalls`. Resolves to `undefined` when the person has signed out meanwhile, or their session is over,
 * which the session keeper then finds out too.
 */
export type PersonAsker = (
  method: string,
  path: string,
  hasSignedOut: () => boolean,
) => Promise<PersonAnswer | undefined>

export function personAsker({ baseUrl, session, ...parts }: PersonAskerDeps): PersonAsker {
  const service = baseUrl === undefined ? undefined : onlineService({ baseUrl, ...parts })

  return async (method, path, hasSignedOut) => {
    if (!service) return { kind: 'not_asked', reason: 'this build has no online service address' }
    const token = await session.token()
    if (hasSignedOut()) return undefined
    if (!token) return { kind: 'not_asked', reason: 'there is no Session to ask as' }
    const answer = await service.send(method, path, { token })
    if (hasSignedOut()) return undefined
    if (!isNotSignedIn(answer)) return answer
    void session.retry()
    return undefined
  }
}
