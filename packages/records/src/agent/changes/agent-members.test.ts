import { expect, test } from 'vitest'
import type { MemberAccess } from '../../people/page.ts'
import {
  type MemberChangeAsked,
  type MembersView,
  memberChangeLine,
  prepareMemberChange,
  readMemberChangeAsked,
  readMemberPutBack,
  readMemberShown,
} from './agent-members.ts'

const NOW = Date.parse('2025-03-01T12:00:00Z')

function member(userId: string, access: MemberAccess, isYou = false) {
  return { userId, username: userId, displayName: userId.toUpperCase(), access, isYou }
}

function invitation(email: string, expiresAt: string) {
  return { id: 'inv', to: { kind: 'email', email }, state: 'pending', expiresAt } as const
}

function viewOf(
  members: MembersView['people']['members'],
  invitations: MembersView['invitations'] = [],
): MembersView {
  return { people: { pageId: 'page', pageName: 'Bakery', members }, invitations }
}

const TWO_MANAGERS = viewOf([member('dana', 'manager', true), member('omer', 'manager')])
const ONE_MANAGER = viewOf([member('dana', 'manager', true), member('omer', 'editor')])
const WAITING = [invitation('a@b.co', '2025-03-02T00:00:00Z')]
const LAPSED = [invitation('a@b.co', '2025-02-01T00:00:00Z')]

const invite = (who: string) => ({ action: 'invite_member', who, access: 'editor' }) as const
const change = (who: string, access: MemberAccess) => ({ action: 'change_access', who, access }) as const

test.each<[string, MemberChangeAsked, MembersView, string]>([
  ['somebody who is on the Page', invite('@OMER'), ONE_MANAGER, '⟦@OMER⟧ is on this Page already.'],
  [
    'an address that was invited',
    invite('A@b.co'),
    viewOf(ONE_MANAGER.people.members.slice(0, 1), WAITING),
    'has an Invitation to this Page already',
  ],
  [
    'more people than a Page holds',
    invite('c@d.co'),
    viewOf(ONE_MANAGER.people.members, WAITING),
    'has room for 3',
  ],
  ['the last Manager', change('dana', 'editor'), ONE_MANAGER, 'always keeps at least one Manager'],
  ['the access that they have', change('omer', 'editor'), ONE_MANAGER, '⟦@omer⟧ is an Editor already'],
  ['the person themselves', { action: 'remove_member', who: 'dana' }, TWO_MANAGERS, 'leaving a Page is done'],
  [
    'a Manager, asked by an Editor',
    { action: 'remove_member', who: 'omer' },
    viewOf([member('dana', 'editor', true), member('omer', 'manager')]),
    'Only a Manager can remove someone',
  ],
])('there is no card for %s', (_, asked, view, why) => {
  const prepared = prepareMemberChange(asked, view, 'page', NOW)
  expect(prepared).toMatchObject({ ok: false, agent: expect.stringContaining(why) })
})

test('a lapsed Invitation takes no room, and can be sent again', () => {
  const view = viewOf(ONE_MANAGER.people.members, LAPSED)
  expect(prepareMemberChange(invite('a@b.co'), view, 'page', NOW)).toMatchObject({ ok: true })
  expect(prepareMemberChange({ action: 'resend_invitation', who: 'inv' }, view, 'page', NOW)).toMatchObject({
    card: { who: 'a@b.co', email: true },
    step: { call: 'resend', invitationId: 'inv' },
  })
})

test.each([
  ['raises another', change('omer', 'manager'), ONE_MANAGER, true],
  ['stops being a Manager', change('dana', 'editor'), TWO_MANAGERS, false],
])('a Manager who %s can undo it: %s', (_, asked, view, isUndoable) => {
  const prepared = prepareMemberChange(asked, view, 'page', NOW)
  if (!prepared.ok) throw new Error(prepared.agent)
  const card = readMemberShown({ id: 'card', ...prepared.card })
  if (!card) throw new Error('The card does not read back.')
  expect(prepared.back !== undefined).toBe(isUndoable)
  const putBack = { action: card.action, pageId: 'page', steps: [prepared.back] }
  expect(readMemberPutBack(putBack, card, 1) !== undefined).toBe(isUndoable)
  expect(memberChangeLine(card, 'done')).toContain(
    isUndoable ? 'It can still be undone' : 'It cannot be undone',
  )
})

test('the agent is told all that is wrong with what it asks', () => {
  const inputs = [
    readMemberChangeAsked('invite_member', { who: 'no one', access: 'owner' }),
    readMemberChangeAsked('change_access', { who: '@omer' }),
  ]
  expect(inputs.map(read => read && !read.ok && read.problems.length)).toEqual([2, 2])
})

test.each([
  ['an access change without a name', { action: 'change_access', access: 'editor', from: 'viewer' }],
  ['a removal of an address', { action: 'remove_member', who: 'a@b.co', name: 'Omer' }],
  ['an invitation with an earlier access', { action: 'invite_member', access: 'editor', from: 'viewer' }],
])('a stored card for %s is dropped', (_, own) => {
  expect(
    readMemberShown({ id: 'card', pageId: 'page', pageName: 'Bakery', who: '@omer', ...own }),
  ).toBeUndefined()
})
