import { expect, test } from 'vitest'
import { signedInAt, startTestService, type TestAnswer } from '../session/fixtures/test-service.ts'
import { onlineSettings } from './settings-source.ts'

async function answeredWith(answer: TestAnswer) {
  return onlineSettings(signedInAt((await startTestService(() => answer)).address, 'token'))
}

test.each<[TestAnswer, string]>([
  [{ status: 429, headers: { 'retry-after': '45' } }, 'Wait 45 seconds and'],
  [{ status: 429, headers: { 'retry-after': '121' } }, 'Wait 3 minutes and'],
  [{ status: 429 }, 'Wait a minute and'],
  [{ status: 403, json: { error: 'wrong_password' } }, 'That is not your password.'],
  [{ status: 403 }, 'refused this change, so Vellora cannot change your email.'],
  [{ status: 409 }, 'That email belongs to someone else.'],
])('a change of email answered %j says why', async (answer, words) => {
  const settings = await answeredWith(answer)
  await expect(settings.changeEmail({ email: 'a@b.co', password: 'x' })).rejects.toThrow(words)
})

test('a phone that is gone counts as removed, but not any 404', async () => {
  await (await answeredWith({ status: 404, json: { error: 'not_found' } })).removePhone('a')
  await expect((await answeredWith({ status: 404 })).removePhone('a')).rejects.toThrow()
})
