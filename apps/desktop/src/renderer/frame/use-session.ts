import type { SessionState } from '@vellora/records/people/session-state.ts'
import { useEffect, useState } from 'react'
import { forgetPerson } from './forget-person.ts'

/** Who is signed in on this Computer, as the main process says it. */
export function useSession(): SessionState {
  const [session, setSession] = useState<SessionState>({ phase: 'starting' })

  useEffect(() => {
    let shown: string | undefined
    let hasChanged = false
    const show = (next: SessionState) => {
      const person = next.phase === 'signed_in' ? next.user.id : undefined
      // Before the next person's frame is drawn, so that it never draws what was the last one's.
      if (shown !== undefined && person !== shown) forgetPerson()
      shown = person
      setSession(next)
    }
    const showFirst = (first: SessionState) => {
      if (!hasChanged) show(first)
    }
    const stop = window.vellora.session.onChange(next => {
      hasChanged = true
      show(next)
    })
    window.vellora.session.state().then(showFirst, () => showFirst({ phase: 'unreachable' }))
    return stop
  }, [])

  return session
}
