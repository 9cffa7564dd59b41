import { sameJson } from '@vellora/records/core/same-json.ts'
import { ownerAfter, type SessionState, type SignedIn } from '@vellora/records/people/session-state.ts'
import { useEffect, useState } from 'react'
import { followPushed } from '../kit/state/follow-pushed.ts'
import { forgetPerson } from '../shared/person-stores.ts'

export const STARTING: SessionState = { phase: 'starting' }

export type WindowSession = {
  readonly session: SessionState
  /** Whose screens the window has, shown or not. */
  readonly owner: SignedIn | undefined
}

/** Who is signed in on this Computer, followed from the main process. */
export function useSession(first: SessionState): WindowSession {
  const [shown, setShown] = useState<WindowSession>({ session: first, owner: ownerAfter(undefined, first) })

  useEffect(() => {
    let owner = ownerAfter(undefined, first)
    const { state: read, onChange } = window.vellora.session
    return followPushed({ read, onChange, ifUnread: { phase: 'unreachable' } }, session => {
      const last = owner
      owner = ownerAfter(last, session)
      // Before the next person's frame is drawn, so that it never draws what was the last one's.
      if (last && last.user.id !== owner?.user.id) forgetPerson()
      const next = { session, owner }
      setShown(now => (sameJson(now, next) ? now : next))
    })
  }, [first])

  return shown
}
