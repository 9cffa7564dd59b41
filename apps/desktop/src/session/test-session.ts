import type { SessionState } from '@vellora/records/people/session-state.ts'
import { createPublished } from '../published.ts'

const SIGNED_IN: SessionState = {
  phase: 'signed_in',
  user: {
    id: 'u1',
    username: 'ana',
    email: 'a@b.c',
    emailConfirmedAt: null,
    displayName: 'Ana',
    photo: null,
  },
  computer: { id: 'c1', name: 'Desk' },
}

/** A session that a test signs out and in again. An ended one is found out when somebody has it looked at. */
export function testSession(token = 'abc') {
  const { state, onChange, set } = createPublished(SIGNED_IN)
  const signOut = () => set({ phase: 'signed_out' })
  return {
    state,
    onChange,
    token: async () => token,
    retry: async () => signOut(),
    signOut,
    signIn: () => set(SIGNED_IN),
  }
}
