import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { readSavedProfile } from '@vellora/records/people/profile.ts'
import { expect, test, vi } from 'vitest'
import { hashPassword } from '../base/secrets.ts'
import { people } from '../domain/people/people.ts'
import { computers, startSession } from '../domain/people/sessions.ts'
import { testService } from '../fixtures/test-service.ts'

const PASSWORD = 'a long password'

test('a new password or address takes the old password, and a new password ends all other sessions', async () => {
  const { ask, join, service, mails } = await testService()
  const noa = join('noa')
  service.store.change(people, { id: noa.id }, { passwordHash: await hashPassword(PASSWORD) })
  const person = service.store.find(people, { id: noa.id })
  const elsewhere = person && startSession(service, person, { computerId: noa.computerId })

  const email = (password: string) =>
    ask('PUT', '/profile/email', { ...noa, json: { email: 'New@example.com', password } })
  expect(await email('something else')).toMatchObject({ status: 403, body: { error: 'wrong_password' } })
  expect(readSavedProfile((await email(PASSWORD)).body)).toMatchObject({
    ok: true,
    value: { linkSent: true },
  })
  expect(mails()).toEqual([expect.stringContaining('To: new@example.com')])

  const json = { currentPassword: PASSWORD, newPassword: 'quite another one' }
  expect(await ask('PUT', '/profile/password', { ...noa, json })).toMatchObject({ status: 204 })
  expect(await ask('GET', '/session', noa)).toMatchObject({ status: 200 })
  expect(await ask('GET', '/session', { token: elsewhere })).toMatchObject({ status: 401 })
  const signIn = { login: 'noa', password: json.newPassword, computerName: 'Studio' }
  expect(await ask('POST', '/sessions', { json: signIn })).toMatchObject({ status: 201 })
})

test('an address that works is given up only once the link to the new one was opened', async () => {
  const { ask, join, service, mails } = await testService()
  const noa = join('noa')
  service.store.change(people, { id: noa.id }, { passwordHash: await hashPassword(PASSWORD) })
  const address = async () => {
    const { email, emailConfirmedAt } = fieldsOf(fieldsOf((await ask('GET', '/session', noa)).body).user)
    return emailConfirmedAt ? email : `${email}, not confirmed`
  }
  const change = async (email: string) => {
    await ask('PUT', '/profile/email', { ...noa, json: { email, password: PASSWORD } })
    return /http\S+/.exec(mails().at(-1) ?? '')?.[0] ?? ''
  }

  const mistyped = await change('mine@exmaple.com')
  expect(await address()).toBe('noa@example.com')
  const right = await change('mine@example.com')
  await change('mine@example.com')
  const open = (link: string) => ask('POST', link, { form: { password: PASSWORD } })
  expect(await open(mistyped)).toMatchObject({ status: 404 })
  expect(await open(right)).toMatchObject({ status: 200 })
  expect(await address()).toBe('mine@example.com')

  const taken = await change('amir@example.com')
  join('amir')
  expect(await open(taken)).toMatchObject({ status: 404 })
  const late = await change('thief@example.com')
  const json = { currentPassword: PASSWORD, newPassword: 'quite another one' }
  await ask('PUT', '/profile/password', { ...noa, json })
  expect(await open(late)).toMatchObject({ status: 404 })
  expect(await address()).toBe('mine@example.com')
})

test('a new password shuts every way in that was open before it', async () => {
  const { ask, join, service, mails } = await testService()
  const noa = join('noa')
  service.store.change(people, { id: noa.id }, { passwordHash: await hashPassword(PASSWORD) })
  const person = service.store.find(people, { id: noa.id })
  const thief = { token: person && startSession(service, person, { computerId: noa.computerId }) }
  const { address } = fieldsOf((await ask('POST', '/phones/codes', thief)).body)
  await ask('POST', '/forgot-password', { form: { login: 'noa' } })
  const resetLink = /http\S+/.exec(mails()[0] ?? '')?.[0] ?? ''

  const change = (who: { readonly token?: string }, newPassword: string) =>
    ask('PUT', '/profile/password', { ...who, json: { currentPassword: PASSWORD, newPassword } })
  const both = await Promise.all([change(noa, 'quite another one'), change(noa, 'and yet another')])
  expect(both.map(({ status }) => status).toSorted()).toEqual([204, 403])

  const code = String(address).replace(/.*#code=/, '')
  expect(await ask('POST', '/phones', { json: { code } })).toMatchObject({ status: 403 })
  const form = { password: 'one of the thief' }
  expect(await ask('POST', resetLink, { form })).toMatchObject({ status: 404 })
})

test('wrong passwords on one device keep nobody from a new one on another, and a phone is no way to more', async () => {
  const { ask, join, service } = await testService()
  const noa = join('noa')
  service.store.change(people, { id: noa.id }, { passwordHash: await hashPassword(PASSWORD) })
  service.store.insert(computers, { id: 'laptop', personId: noa.id, name: 'Laptop', lastSeenAt: null })
  const person = service.store.find(people, { id: noa.id })
  const phone = { phoneName: 'Phone', phonePlatform: 'other', phoneWay: 'qr' }
  const signedInOn = (device: { computerId: string } | typeof phone) =>
    person && startSession(service, person, device)
  const change = async (token: string | undefined, currentPassword: string) => {
    const json = { currentPassword, newPassword: 'quite another one' }
    return (await ask('PUT', '/profile/password', { token, json })).status
  }
  const laptop = signedInOn({ computerId: 'laptop' })
  for (let guess = 0; guess < 10; guess++) {
    expect(await change(laptop, 'a guess')).toBe(403)
    expect(await change(signedInOn(phone), 'a guess')).toBe(403)
  }
  expect(await change(laptop, PASSWORD)).toBe(429)
  expect(await change(signedInOn(phone), PASSWORD)).toBe(429)
  expect(await change(noa.token, PASSWORD)).toBe(204)
})

test('whoever gave up on a new password keeps the old one', async () => {
  const { address, ask, join, service } = await testService()
  const { id, token } = join('noa')
  service.store.change(people, { id }, { passwordHash: await hashPassword(PASSWORD) })
  const others = Array.from({ length: 4 }, () => hashPassword('another password'))
  const change = fetch(new URL('/profile/password', address), {
    method: 'PUT',
    headers: { authorization: `Bearer ${token}`, 'content-type': 'application/json' },
    body: JSON.stringify({ currentPassword: PASSWORD, newPassword: 'quite another one' }),
    signal: AbortSignal.timeout(100),
  })
  await expect(change).rejects.toThrow()
  await Promise.all([...others, hashPassword('the last one')])
  const json = { login: 'noa', password: PASSWORD, computerName: 'Studio' }
  expect(await ask('POST', '/sessions', { json })).toMatchObject({ status: 201 })
})

test('a sign-in with the old password fails when a new one came while it was checked', async () => {
  const { ask, join, service } = await testService()
  const { id } = join('noa')
  service.store.change(people, { id }, { passwordHash: await hashPassword(PASSWORD) })
  const { find } = service.store
  vi.spyOn(service.store, 'find').mockImplementationOnce((table, where) => {
    queueMicrotask(() => service.store.change(people, { id }, { passwordHash: 'of a new one' }))
    return find(table, where)
  })
  const json = { login: 'noa', password: PASSWORD, computerName: 'Studio' }
  expect(await ask('POST', '/sessions', { json })).toMatchObject({ status: 401 })
})

test('a username that somebody has is refused, one’s own is not', async () => {
  const { ask, join } = await testService()
  const noa = join('noa')
  join('amir')
  const rename = (username: string) => ask('PUT', '/profile/username', { ...noa, json: { username } })
  expect(await rename('@Amir')).toMatchObject({ status: 409, body: { error: 'taken' } })
  expect(await rename('a-b')).toMatchObject({ status: 400, body: { problems: [{ field: 'username' }] } })
  expect(fieldsOf(fieldsOf((await rename('Noa')).body).user).username).toBe('noa')
})
