import type { User } from '@vellora/records/people/user.ts'
import { useEffect } from 'react'
import { answered } from '../kit/state/reader.ts'

/** The link is pressed in a browser: while one is out, the session is read again when the person comes back. */
export function useConfirmationWatch(user: User, linkSentTo: string | undefined): void {
  const isPending = !user.emailConfirmedAt || (linkSentTo !== undefined && linkSentTo !== user.email)
  useEffect(() => {
    if (!isPending) return
    window.addEventListener('focus', lookAgain)
    return () => window.removeEventListener('focus', lookAgain)
  }, [isPending])
}

/** An email may have been confirmed on another screen, and a name changed on another computer. */
export function useFreshProfile(): void {
  useEffect(() => {
    // A session that gets no answer takes the whole window away, so something else asks first.
    void answered(window.vellora.settings.phones).then(({ ok }) => ok && lookAgain())
  }, [])
}

function lookAgain(): void {
  window.vellora.session.retry().catch(() => {})
}
