import type { SessionState } from '@vellora/records/people/session-state.ts'
import { useEffect, useState } from 'react'
import { followPushed } from '../kit/state/follow-pushed.ts'
import { forgetPerson } from '../shared/pictures/person-stores.ts'

/** Who is signed in on this Computer, as the main process says it. */
export function useSession(): SessionState {
  const [session, setSession] = useState<SessionState>({ phase: 'starting' })

  useEffect(() => {
    let shown: string | undefined
    const { state: read, onChange } = window.vellora.session
    return followPushed({ read, onChange, ifUnread: { phase: 'unreachable' } }, next => {
      const person = next.phase === 'signed_in' ? next.user.id : undefined
      // Before the next person's frame is drawn, so that it never draws what was the last one's.
      if (shown !== undefined && person !== shown) forgetPerson()
      shown = person
      setSession(next)
    })
  }, [])

  return session
}
