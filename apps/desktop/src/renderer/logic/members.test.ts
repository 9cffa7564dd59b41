import { expect, test } from 'vitest'
import { invitationStateLine } from './members.ts'

const SENT = {
  state: 'pending',
  sentAt: '2026-03-04T09:00:00Z',
  expiresAt: '2026-03-11T09:00:00Z',
  resentAt: null,
} as const

test.each([
  [{}, 'waiting', 'Sent 4 Mar · works until 11 Mar'],
  [{ resentAt: '2026-03-06T09:00:00Z' }, 'waiting', 'Sent again 6 Mar · works until 11 Mar'],
  [{ expiresAt: '2026-03-10T11:59:00Z' }, 'lapsed', 'Lapsed 10 Mar'],
  [{ state: 'accepted', expiresAt: '2026-03-01T09:00:00Z' } as const, 'joined', 'Joined Vellora'],
])('the line of an Invitation %j', (given, kind, line) => {
  const shown = invitationStateLine({ ...SENT, ...given }, Date.parse('2026-03-10T12:00:00Z'), 'UTC')
  expect(shown).toEqual({ kind, line, canChange: kind !== 'joined' })
})
