import { readOwnComputers, readPageComputers } from '@vellora/records/accounts/computers.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { readPhoneCode, readPhones } from '@vellora/records/people/phone.ts'
import { expect, test } from 'vitest'
import { members } from '../domain/pages.ts'
import { people } from '../domain/people/people.ts'
import { computers, startSession } from '../domain/people/sessions.ts'
import { testService } from '../fixtures/test-service.ts'

test('a phone is signed in by the newest code, once, and is no Computer', async () => {
  const { ask, join, passTime } = await testService()
  const noa = join('noa')
  async function newCode() {
    const read = readPhoneCode((await ask('POST', '/phones/codes', noa)).body)
    return read.ok ? new URL(read.value.address).hash.replace('#code=', '') : 'no code'
  }
  const signIn = (code: string) =>
    ask('POST', '/phones', { json: { code }, headers: { 'user-agent': 'Mozilla/5.0 (iPhone)' } })

  const replaced = await newCode()
  const code = await newCode()
  expect(await signIn(replaced)).toMatchObject({ status: 403 })
  const token = String(fieldsOf((await signIn(code)).body).token)
  expect(await signIn(code)).toMatchObject({ status: 403 })
  const late = await newCode()
  passTime(2 * 60_000)
  expect(await signIn(late)).toMatchObject({ status: 403 })

  const phones = readPhones((await ask('GET', '/phones', noa)).body)
  expect(phones).toMatchObject({ ok: true, value: [{ platform: 'iphone', way: 'qr' }] })
  expect(await ask('POST', '/notifications/pop-ups', { token })).toMatchObject({
    status: 409,
    body: { error: 'not_a_computer' },
  })
  const [phone] = phones.ok ? phones.value : []
  expect(await ask('DELETE', `/phones/${phone?.id}`, noa)).toMatchObject({ status: 204 })
  expect(await ask('GET', '/session', { token })).toMatchObject({ status: 401 })
})

test('only one’s own other Computers are listed and signed out', async () => {
  const { ask, join, service } = await testService()
  const [noa, amir] = [join('noa'), join('amir')]
  const person = service.store.list(people, { id: noa.id })
  service.store.insert(computers, { id: 'laptop', personId: noa.id, name: 'Laptop', lastSeenAt: null })
  const [token] = person.map(her => startSession(service, her, { computerId: 'laptop' }))
  expect(readOwnComputers((await ask('GET', '/computers', noa)).body)).toEqual({
    ok: true,
    value: [{ id: 'laptop', name: 'Laptop', lastSeenAt: null }],
  })
  expect(await ask('DELETE', '/computers/laptop', amir)).toMatchObject({ status: 404 })
  expect(await ask('DELETE', '/computers/laptop', noa)).toMatchObject({ status: 204 })
  expect(await ask('GET', '/session', { token })).toMatchObject({ status: 401 })
})

test('a Member does not learn by which id another’s Computer signs in', async () => {
  const { ask, join, makePage, service } = await testService()
  const [noa, amir] = [join('noa'), join('amir')]
  const pageId = await makePage(noa, 'Hollow Bakery')
  service.store.insert(members, { pageId, personId: amir.id, access: 'viewer', joinedAt: '' })
  const read = readPageComputers((await ask('GET', `/pages/${pageId}/computers`, amir)).body)
  const ids = read.ok ? read.value.map(({ id }) => id) : []
  expect(ids).toHaveLength(2)
  expect(ids).toContain(amir.computerId)
  expect(ids).not.toContain(noa.computerId)
})
