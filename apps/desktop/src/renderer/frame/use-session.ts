import { sameJson } from '@vellora/records/core/same-json.ts'
import type { SessionState } from '@vellora/records/people/session-state.ts'
import { useEffect, useState } from 'react'
import { followPushed } from '../kit/state/follow-pushed.ts'
import { forgetPerson } from '../shared/pictures/person-stores.ts'

export const STARTING: SessionState = { phase: 'starting' }

/** Who is signed in on this Computer, followed from the main process. */
export function useSession(first: SessionState): SessionState {
  const [session, setSession] = useState(first)

  useEffect(() => {
    let shown = personOf(first)
    const { state: read, onChange } = window.vellora.session
    return followPushed({ read, onChange, ifUnread: { phase: 'unreachable' } }, next => {
      const person = personOf(next)
      // Before the next person's frame is drawn, so that it never draws what was the last one's.
      if (shown !== undefined && person !== shown) forgetPerson()
      shown = person
      setSession(now => (sameJson(now, next) ? now : next))
    })
  }, [first])

  return session
}

function personOf(session: SessionState): string | undefined {
  return session.phase === 'signed_in' ? session.user.id : undefined
}
