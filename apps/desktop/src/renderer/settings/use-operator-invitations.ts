import type { OperatorInvitation, OperatorView } from '@vellora/records/people/operator-invitations.ts'
import { useEffect, useState } from 'react'
import { answered } from '../kit/state/reader.ts'
import { forgetWithPerson } from '../shared/person-stores.ts'

type Invitations = readonly OperatorInvitation[]
export type ChangeInvitations = (change: (invitations: Invitations) => Invitations) => void

const lastViews = new Map<string, OperatorView>()
forgetWithPerson(() => lastViews.clear())

/** `invitations` is `undefined` until the online service has said that the person is its operator. */
export function useOperatorInvitations(userId: string): {
  readonly invitations: Invitations | undefined
  readonly change: ChangeInvitations
} {
  const [view, setView] = useState(lastViews.get(userId))

  useEffect(() => {
    const ended = new AbortController()
    async function read() {
      const answer = await answered(() => window.vellora.operatorInvitations.read())
      if (!answer.ok || ended.signal.aborted) return
      lastViews.set(userId, answer.value)
      setView(answer.value)
    }
    void read()
    window.addEventListener('focus', () => lastViews.get(userId)?.operator && void read(), {
      signal: ended.signal,
    })
    return () => ended.abort()
  }, [userId])

  return {
    invitations: view?.operator ? view.invitations : undefined,
    change(change) {
      const last = lastViews.get(userId)
      if (!last?.operator) return
      const next = { ...last, invitations: change(last.invitations) }
      lastViews.set(userId, next)
      setView(next)
    },
  }
}
