import { randomUUID } from 'node:crypto'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { readPageMembers, readSentInvitation, readSentInvitations } from '@vellora/records/people/members.ts'
import { expect, test } from 'vitest'
import { notify } from '../domain/notifications.ts'
import { members } from '../domain/pages.ts'
import { testService } from '../fixtures/test-service.ts'

test('people join a Page from the bell and by a mailed link, until it is full', async () => {
  const { ask, join, makePage, mails } = await testService()
  const [noa, amir] = [join('noa'), join('amir')]
  const pageId = await makePage(noa, 'Hollow Bakery')
  const invite = (to: string) =>
    ask('POST', `/pages/${pageId}/invitations`, { ...noa, json: { to, access: 'editor' } })

  const byName = await invite('@amir')
  expect(readSentInvitation(byName.body)).toMatchObject({ ok: true, value: { to: { username: 'amir' } } })
  expect((await invite('amir@example.com')).body).toEqual({ error: 'already_invited' })
  await invite('dana@example.com')
  expect((await invite('tomer@example.com')).body).toEqual({ error: 'page_full', waiting: 2 })
  expect((await invite('@nobody')).body).toEqual({ error: 'no_such_user' })

  const { invitations } = fieldsOf((await ask('GET', '/notifications', amir)).body)
  const [waiting] = Array.isArray(invitations) ? invitations : []
  expect(await ask('POST', `/invitations/${waiting.id}/accept`, noa)).toMatchObject({ status: 404 })
  expect(await ask('POST', `/invitations/${waiting.id}/accept`, amir)).toMatchObject({ status: 200 })
  expect((await ask('POST', `/invitations/${waiting.id}/accept`, amir)).body).toEqual({
    error: 'cannot_accept',
    reason: 'already_member',
  })

  const invitationToken = /invitations\/(\S+)/.exec(mails().at(-1) ?? '')?.[1]
  const dana = { username: 'dana', email: 'dana@example.com', password: 'a long password', invitationToken }
  expect((await ask('POST', '/users', { json: { ...dana, email: 'else@example.com' } })).body).toEqual({
    error: 'invitation_refused',
    reason: 'wrong_email',
  })
  expect(await ask('POST', '/users', { json: dana })).toMatchObject({ status: 202 })
  expect((await ask('POST', '/users', { json: dana })).body).toMatchObject({ reason: 'used' })

  const members = await ask('GET', `/pages/${pageId}/members`, amir)
  expect(readPageMembers(members.body, pageId)).toMatchObject({
    ok: true,
    value: { access: 'editor', members: [{ isYou: false }, { isYou: true }, { username: 'dana' }] },
  })
})

test('the mail of an Invitation sends whoever is on Vellora already to their bell', async () => {
  const { ask, join, makePage, mails } = await testService()
  const [noa, amir] = [join('noa'), join('amir')]
  const pageId = await makePage(noa, 'Hollow Bakery')
  const path = `/pages/${pageId}/invitations`
  const invited = await ask('POST', path, { ...noa, json: { to: 'amir@example.com', access: 'editor' } })
  expect(readSentInvitation(invited.body)).toMatchObject({ ok: true, value: { to: { kind: 'email' } } })
  expect(mails()[0]).toContain('the Invitation is in the bell')
  expect((await ask('GET', '/notifications', amir)).body).toMatchObject({ invitations: [{}] })
})

test('a lapsed Invitation makes room, and sending it again needs that room', async () => {
  const { ask, join, makePage, passTime } = await testService()
  const noa = join('noa')
  const pageId = await makePage(noa, 'Hollow Bakery')
  const path = `/pages/${pageId}/invitations`
  const invite = (to: string) => ask('POST', path, { ...noa, json: { to, access: 'viewer' } })
  const old = readSentInvitation((await invite('a@example.com')).body)
  passTime(7 * DAY_MS)
  await invite('b@example.com')
  const last = readSentInvitation((await invite('c@example.com')).body)
  const idOf = (read: typeof old) => (read.ok ? read.value.id : 'none')
  expect((await ask('POST', `${path}/${idOf(old)}/resend`, noa)).body).toMatchObject({ error: 'page_full' })
  expect(await ask('DELETE', `${path}/${idOf(last)}`, noa)).toMatchObject({ status: 204 })
  expect(await ask('POST', `${path}/${idOf(old)}/resend`, noa)).toMatchObject({ status: 200 })
  const list = readSentInvitations((await ask('GET', path, noa)).body)
  expect(list.ok && list.value.map(({ state }) => state)).toEqual(['pending', 'pending'])
})

test('whoever joins a Page has no lapsed Invitation left on its list', async () => {
  const { ask, join, makePage, passTime } = await testService()
  const [noa, amir] = [join('noa'), join('amir')]
  const path = `/pages/${await makePage(noa, 'Hollow Bakery')}/invitations`
  const invite = () => ask('POST', path, { ...noa, json: { to: '@amir', access: 'editor' } })
  await invite()
  passTime(7 * DAY_MS)
  const sent = readSentInvitation((await invite()).body)
  await ask('POST', `/invitations/${sent.ok && sent.value.id}/accept`, amir)
  expect((await ask('GET', path, noa)).body).toEqual({ invitations: [] })
})

test.each([
  ['is removed', 'DELETE', 'noa'],
  ['leaves', 'DELETE', 'lina'],
  ['may only look', 'POST', 'noa'],
] as const)('a Manager who %s leaves no Invitation behind', async (_, method, by) => {
  const { ask, join, makePage, mails, service } = await testService()
  const people = { noa: join('noa'), lina: join('lina') }
  const pageId = await makePage(people.noa, 'Hollow Bakery')
  service.store.insert(members, { pageId, personId: people.lina.id, access: 'manager', joinedAt: '' })
  const path = `/pages/${pageId}/invitations`
  await ask('POST', path, { ...people.lina, json: { to: 'lina2@example.com', access: 'manager' } })
  const change = { ...people[by], json: { access: 'viewer' } }
  expect((await ask(method, `/pages/${pageId}/members/${people.lina.id}`, change)).status).toBe(200)
  expect((await ask('GET', path, people.noa)).body).toEqual({ invitations: [] })
  const invitationToken = /invitations\/(\S+)/.exec(mails()[0] ?? '')?.[1]
  const json = { username: 'lina2', email: 'lina2@example.com', password: 'a long password', invitationToken }
  expect((await ask('POST', '/users', { json })).body).toMatchObject({ reason: 'cancelled' })
})

test('a Page keeps a Manager, and who is removed hears of it and hears no more', async () => {
  const { ask, join, makePage, mails, service } = await testService()
  const [noa, amir] = [join('noa'), join('amir')]
  const pageId = await makePage(noa, 'Hollow Bakery')
  service.store.run(
    'INSERT INTO members (pageId, personId, access, joinedAt) VALUES (?, ?, ?, ?)',
    pageId,
    amir.id,
    'editor',
    new Date().toISOString(),
  )
  const member = (id: string) => `/pages/${pageId}/members/${id}`
  expect((await ask('DELETE', member(noa.id), noa)).body).toEqual({ error: 'last_manager' })
  expect((await ask('DELETE', member(noa.id), amir)).body).toEqual({ error: 'forbidden' })
  expect((await ask('POST', member(amir.id), { ...noa, json: { access: 'owner' } })).status).toBe(400)
  expect((await ask('POST', member(amir.id), { ...noa, json: { access: 'viewer' } })).status).toBe(200)
  expect(await ask('DELETE', member(amir.id), noa)).toMatchObject({ status: 200, body: { unclaimed: 0 } })
  expect((await ask('DELETE', member(amir.id), noa)).body).toEqual({ error: 'not_a_member' })
  // A Post that they made can still fail to publish.
  const post = { id: randomUUID(), name: 'Rye bread', slotAt: new Date().toISOString() }
  notify(service, { event: 'post_failed', pageId, to: [amir.id, noa.id], post })
  expect(mails()).toEqual([expect.stringContaining('noa@example.com')])
  const bell = await ask('GET', '/notifications', amir)
  expect(bell.body).toMatchObject({ pages: [], notifications: [{ event: 'removed_from_page' }] })
})
