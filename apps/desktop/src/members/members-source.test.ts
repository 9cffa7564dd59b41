import { writeFileSync } from 'node:fs'
import { HEBREW } from '@vellora/hebrew/he.ts'
import { openDataFolder } from '@vellora/online-service/base/data-folder.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { addWords, spokenIn } from '@vellora/records/core/words.ts'
import { inLanguage } from '@vellora/records/making/failure-words.ts'
import { expect, test } from 'vitest'
import { signedInAt, startTestService, type TestAnswer } from '../session/fixtures/test-service.ts'
import { onlineMembers } from './members-source.ts'
import { onlineOperatorInvitations } from './operator-invitations-source.ts'

addWords('he', HEBREW)

test('people are invited, given an access and taken off, and each refusal has its sentence', async () => {
  const online = await testService()
  const [ana, ben] = [online.join('ana'), online.join('ben')]
  const pageId = await online.makePage(ana, 'Bakery')
  const hers = onlineMembers(signedInAt(online.address, ana.token))
  const his = onlineMembers(signedInAt(online.address, ben.token))
  const invite = (to: string) => hers.invite(pageId, { to, access: 'editor' })

  await refused(invite('ben@'), 'That is not a @username or an email address')
  await refused(invite('nobody'), 'No one called @nobody is on Vellora.')
  await refused(invite('ana'), '@ana is on this Page already.')
  const toBen = await invite(' @Ben ')
  await refused(invite('ben'), '@ben has an Invitation to this Page already')
  online.passTime(1000)
  const mailed = await invite('Dana@Example.com')
  await refused(invite('eve@example.com'), 'A Page has room for 3 people')
  online.passTime(1000)
  await hers.resend(pageId, toBen.id)
  expect((await hers.read(pageId)).invitations.map(({ id }) => id)).toEqual([toBen.id, mailed.id])

  await online.ask('POST', `/invitations/${toBen.id}/accept`, { token: ben.token })
  await refused(hers.resend(pageId, toBen.id), 'That Invitation was accepted already.')
  await refused(hers.cancel(pageId, toBen.id), 'accepted already, so it cannot be cancelled.')
  expect(await his.read(pageId)).toMatchObject({ people: { access: 'editor' }, invitations: [] })
  await refused(his.cancel(pageId, mailed.id), 'Only a Manager can cancel an Invitation, so')
  await hers.cancel(pageId, mailed.id)

  await refused(hers.changeAccess(pageId, ana.id, 'viewer'), 'Make someone else Manager first.')
  await refused(hers.remove(pageId, ana.id, true), 'Make someone else Manager first, or delete the Page.')
  expect(await hers.changeAccess(pageId, ben.id, 'viewer')).toEqual({ userId: ben.id, access: 'viewer' })
  expect(await his.remove(pageId, ben.id, true)).toBe(0)
  await refused(his.remove(pageId, ben.id, true), 'You are not on this Page any more')
  await refused(hers.remove(pageId, ben.id, false), 'They are not on this Page any more.')
})

test('a full Page is told to cancel an Invitation only where one takes up room', async () => {
  const online = await testService()
  const ana = online.join('ana')
  const pageId = await online.makePage(ana, 'Bakery')
  const hers = onlineMembers(signedInAt(online.address, ana.token))
  const invite = (to: string) => hers.invite(pageId, { to, access: 'editor' })
  const lapsed = await invite('eve@example.com')
  online.passTime(7 * DAY_MS)
  const joining = [online.join('ben'), online.join('dana')]
  const invited = [await invite('ben'), await invite('dana')]
  await refused(hers.resend(pageId, lapsed.id), 'Cancel an Invitation, or remove a Member')
  for (const [place, { id }] of invited.entries()) {
    await online.ask('POST', `/invitations/${id}/accept`, { token: joining[place]?.token })
  }
  await refused(hers.resend(pageId, lapsed.id), 'has 3 Members. Remove a Member to make room.')
})

test('only the operator has Invitations to Vellora, the latest for each address', async () => {
  const online = await testService()
  const settings = { signUpOpen: true, operatorEmail: 'ana@example.com' }
  writeFileSync(openDataFolder(online.dataFolder).settings, JSON.stringify(settings))
  const hers = onlineOperatorInvitations(signedInAt(online.address, online.join('ana').token))
  const his = onlineOperatorInvitations(signedInAt(online.address, online.join('ben').token))

  expect(await his.read()).toEqual({ operator: false })
  await refused(his.send({ email: 'dana@example.com' }), "Only Vellora's operator")
  const lapsing = await hers.send({ email: ' Dana@Example.com' })
  await refused(
    hers.send({ email: 'dana@example.com' }),
    'dana@example.com has an Invitation that still works.',
  )
  online.passTime(Date.parse(lapsing.expiresAt) - Date.parse(lapsing.sentAt))
  const newer = await hers.send({ email: 'dana@example.com' })
  await refused(hers.resend(lapsing.id), 'That address has a newer Invitation')
  expect(await hers.read()).toEqual({ operator: true, invitations: [newer] })
  await hers.cancel(newer.id)
})

const tooMany = (seconds: string): TestAnswer => ({
  status: 429,
  json: { error: 'too_many_invitations' },
  headers: { 'retry-after': seconds },
})

test.each<[TestAnswer, string, boolean]>([
  [tooMany('30'), 'too many just now. Try again in a minute.', true],
  [tooMany('61'), 'too many just now. Try again in 2 minutes.', true],
  [tooMany('Wed, 21 Oct 2026 07:28:00 GMT'), 'too many just now. Try again in a while.', true],
  [{ status: 429 }, 'The online service is busy, so Vellora could not send the Invitation.', true],
  [{ status: 503 }, 'look there before sending it again.', true],
  [{ status: 500 }, 'look there before sending it again.', false],
  [{ status: 201, json: {} }, 'so the Invitation may have been written.', false],
])('an Invitation answered %j', async (answer, words, tryAgainHelps) => {
  const { address } = await startTestService(() => answer)
  const sending = onlineMembers(signedInAt(address)).invite('page', { to: 'ben', access: 'viewer' })
  await refused(sending, words)
  await expect(sending).rejects.toMatchObject({ tryAgainHelps })
})

/** The sentence must also reach a Hebrew window with no English sentence left in it. */
async function refused(call: Promise<unknown>, words: string) {
  const message = await call.then(String, (error: Error) => error.message)
  expect(message).toContain(words)
  expect(spokenIn('he', () => inLanguage(message)) ?? message).not.toMatch(/[a-z] [a-z]+ [a-z]/)
}
