import type { User } from '@vellora/records/people/user.ts'
import { useEffect } from 'react'

/** The link is pressed in a browser: while one is out, the session is read again when the person comes back. */
export function useConfirmationWatch(user: User, linkSentTo: string | undefined): void {
  const isPending = !user.emailConfirmedAt || (linkSentTo !== undefined && linkSentTo !== user.email)
  useEffect(() => {
    if (!isPending) return
    const lookAgain = () => void window.vellora.session.retry().catch(() => {})
    window.addEventListener('focus', lookAgain)
    return () => window.removeEventListener('focus', lookAgain)
  }, [isPending])
}
