import { writeFileSync } from 'node:fs'
import { join as pathOf } from 'node:path'
import { readOperatorInvitations } from '@vellora/records/people/operator-invitations.ts'
import { expect, test } from 'vitest'
import { testService } from '../fixtures/test-service.ts'

test('while sign-up is closed, only the operator’s Invitations let people in', async () => {
  const { ask, join, dataFolder, mails } = await testService()
  const [noa, amir] = [join('noa'), join('amir')]
  const settings = { signUpOpen: false, operatorEmail: 'noa@example.com' }
  writeFileSync(pathOf(dataFolder, 'settings.json'), JSON.stringify(settings))
  const dana = { username: 'dana', email: 'dana@example.com', password: 'a long password' }
  expect((await ask('POST', '/users', { json: dana })).body).toEqual({ error: 'invitation_required' })
  expect(await ask('GET', '/operator/invitations', amir)).toMatchObject({ status: 403 })

  const invite = () => ask('POST', '/operator/invitations', { ...noa, json: { email: dana.email } })
  expect(await invite()).toMatchObject({ status: 201 })
  expect((await invite()).body).toEqual({ error: 'already_invited' })
  const invitationToken = /invitations\/(\S+)/.exec(mails()[0] ?? '')?.[1]
  expect(await ask('POST', '/users', { json: { ...dana, invitationToken } })).toMatchObject({ status: 202 })
  expect(readOperatorInvitations((await ask('GET', '/operator/invitations', noa)).body)).toMatchObject({
    ok: true,
    value: [{ email: dana.email, state: 'accepted' }],
  })

  expect((await invite()).body).toEqual({ error: 'has_account' })
  expect(mails()).toHaveLength(1)
})

test('the operator sees that somebody joined, also when a Page invited them too', async () => {
  const { ask, join, makePage, dataFolder, mails } = await testService()
  const noa = join('noa')
  writeFileSync(pathOf(dataFolder, 'settings.json'), JSON.stringify({ operatorEmail: 'Noa@Example.com' }))
  const pageId = await makePage(noa, 'Hollow Bakery')
  const dana = { username: 'dana', email: 'dana@example.com', password: 'a long password' }
  await ask('POST', '/operator/invitations', { ...noa, json: { email: dana.email } })
  const json = { to: dana.email, access: 'editor' }
  await ask('POST', `/pages/${pageId}/invitations`, { ...noa, json })
  const invitationToken = /invitations\/(\S+)/.exec(mails().at(-1) ?? '')?.[1]
  expect(await ask('POST', '/users', { json: { ...dana, invitationToken } })).toMatchObject({ status: 202 })
  expect((await ask('GET', '/operator/invitations', noa)).body).toMatchObject({
    invitations: [{ email: dana.email, state: 'accepted' }],
  })
})
