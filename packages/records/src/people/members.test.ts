import { expect, test } from 'vitest'
import { checkNewInvitation, invitationStateAt, pageHasRoomFor } from './invitation.ts'
import {
  newestInvitationsFirst,
  type RosterEntry,
  readPageMembers,
  readRemoval,
  readSentInvitation,
} from './members.ts'
import { latestForEachEmail, readOperatorInvitations } from './operator-invitations.ts'
import { type RosterChange, rosterAfter } from './roster-change.ts'

const NOON = '2025-03-01T12:00:00.000Z'
const MEMBER = {
  userId: 'a',
  username: 'ana',
  displayName: ' ',
  access: 'manager',
  joinedAt: NOON,
  isYou: true,
}
const ANSWER = {
  page: { id: 'p1', name: 'Bakery', createdBy: 'a' },
  access: 'manager',
  members: [MEMBER, { ...MEMBER, userId: 'b', isYou: false }],
}
const INVITATION = {
  id: 'i1',
  to: { kind: 'username', username: 'ben' } as const,
  access: 'editor' as const,
  state: 'pending' as const,
  sentBy: null,
  sentAt: NOON,
  expiresAt: '2025-03-08T12:00:00.000Z',
  resentAt: null,
}

test('a Member without a name goes by the username', () => {
  expect(readPageMembers(ANSWER, 'p1')).toMatchObject({
    ok: true,
    value: {
      pageId: 'p1',
      pageName: 'Bakery',
      members: [{ displayName: 'ana', photo: null }, { userId: 'b' }],
    },
  })
})

test.each([
  [
    { ...ANSWER, members: [MEMBER, { ...MEMBER, userId: 'b' }] },
    ["The online service's answer does not point out the person looking, exactly once."],
  ],
  [
    { ...ANSWER, access: 'editor' },
    ["The online service's answer gives the person an access that is not the one the list shows them."],
  ],
  [
    { ...ANSWER, page: {}, members: [MEMBER, { ...MEMBER, joinedAt: 'once' }] },
    [
      "The online service's answer is about another Page.",
      "The online service's answer does not name the Page.",
      "The online service's answer does not say who made the Page.",
      "Member 2 in the online service's answer is not a Member of the Page.",
    ],
  ],
])('a list of Members that does not hold together is refused (%#)', (body, problems) => {
  expect(readPageMembers(body, 'p1')).toEqual({ ok: false, problems })
})

test.each([
  ['@Ana', { kind: 'username', username: 'ana' }],
  [' Ana@Example.org', { kind: 'email', email: 'ana@example.org' }],
])('%j can be invited', (to, target) => {
  expect(checkNewInvitation({ to, access: 'viewer' })).toEqual({
    ok: true,
    value: { to: target, access: 'viewer' },
  })
})

test.each([
  [{ to: '@a', access: 'owner' }, ['to invalid', 'access invalid']],
  [{ to: '@' }, ['to required', 'access required']],
  [{ to: 'ana@example', access: '' }, ['to invalid', 'access required']],
])('the Invitation %j breaks %j', (typed, expected) => {
  const checked = checkNewInvitation(typed)
  expect(checked.ok ? [] : checked.problems.map(({ field, rule }) => `${field} ${rule}`)).toEqual(expected)
})

test('an Invitation holds its place on the Page until it lapses', () => {
  const end = Date.parse(INVITATION.expiresAt)
  expect([end - 1, end].map(moment => invitationStateAt(INVITATION, moment))).toEqual(['pending', 'lapsed'])
  expect(pageHasRoomFor({ members: 2, pendingInvitations: 1 })).toBe(false)
  expect(pageHasRoomFor({ members: 2, pendingInvitations: 0 })).toBe(true)
})

test('the Invitation sent last comes first', () => {
  const at = (hour: number) => `2025-03-01T${hour}:00:00.000Z`
  const sent = [
    { ...INVITATION, id: 'c', sentAt: at(11) },
    { ...INVITATION, id: 'b', sentAt: at(11) },
    { ...INVITATION, id: 'a', sentAt: at(10), resentAt: at(12) },
  ]
  expect(newestInvitationsFirst(sent).map(({ id }) => id)).toEqual(['a', 'b', 'c'])
})

test('a sent Invitation says whom it is for and who sent it', () => {
  expect(readSentInvitation({ invitation: INVITATION })).toEqual({ ok: true, value: INVITATION })
  for (const wrong of [{ to: { kind: 'email', email: ' ' } }, { sentBy: undefined }, { state: 'accepted' }]) {
    expect(readSentInvitation({ invitation: { ...INVITATION, ...wrong } }).ok).toBe(false)
  }
})

test('the count of Posts let go is a whole number', () => {
  expect([0, 2.5, -1].map(unclaimed => readRemoval({ unclaimed }).ok)).toEqual([true, false, false])
})

const PAIR: readonly RosterEntry[] = [
  { userId: 'a', access: 'manager' },
  { userId: 'b', access: 'editor' },
]
const toEditor: RosterChange = { kind: 'access', memberId: 'a', to: 'editor' }

test.each([
  ['the only Manager steps down', PAIR, 'a', toEditor, 'last_manager'],
  ['the only Manager leaves', PAIR, 'a', { kind: 'remove', memberId: 'a' }, 'last_manager'],
  ['an Editor removes somebody', PAIR, 'b', { kind: 'remove', memberId: 'a' }, 'forbidden'],
  ['an Editor changes an access', PAIR, 'b', toEditor, 'forbidden'],
  ['a stranger leaves', PAIR, 'c', { kind: 'remove', memberId: 'c' }, 'forbidden'],
  ['nobody is removed', PAIR, 'a', { kind: 'remove', memberId: 'c' }, 'not_a_member'],
] as const)('it is refused when %s', (_, roster, askerId, change, rule) => {
  expect(rosterAfter(roster, askerId, change)).toEqual({ ok: false, rule })
})

test('one of two Managers may step down, and an Editor may leave', () => {
  const managers: readonly RosterEntry[] = PAIR.map(entry => ({ ...entry, access: 'manager' }))
  expect(rosterAfter(managers, 'a', toEditor)).toEqual({
    ok: true,
    value: {
      leaving: false,
      roster: [
        { userId: 'a', access: 'editor' },
        { userId: 'b', access: 'manager' },
      ],
    },
  })
  expect(rosterAfter(PAIR, 'b', { kind: 'remove', memberId: 'b' })).toEqual({
    ok: true,
    value: { leaving: true, roster: PAIR.slice(0, 1) },
  })
})

test("the operator's list shows each address once, as it was invited last", () => {
  const row = {
    id: 'i1',
    email: 'a@example.org',
    state: 'accepted',
    sentAt: NOON,
    expiresAt: NOON,
    resentAt: null,
  }
  const read = readOperatorInvitations({
    invitations: [row, { ...row, id: 'i2' }, { ...row, email: 'b@example.org' }],
  })
  expect(read.ok && latestForEachEmail(read.value).map(({ id, email }) => [id, email])).toEqual([
    ['i1', 'a@example.org'],
    ['i1', 'b@example.org'],
  ])
  expect(readOperatorInvitations({ invitations: [{ ...row, email: 'A@Example' }] }).ok).toBe(false)
})
