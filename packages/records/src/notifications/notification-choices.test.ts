import { expect, test } from 'vitest'
import { readPhoneCode, readPhones } from '../people/phone.ts'
import { EMAIL_EVENTS, notificationChoice, readNotificationChoices } from './notification-choices.ts'
import { POP_UP_EVENTS, popUpWords, readPopUps } from './notification-pop-up.ts'
import { PHONE_PUSH_EVENTS } from './phone-push.ts'

test.each([
  ['post_failed', { email: false }, undefined],
  ['post_failed', { email: true, popUp: false }, 'cannot_be_muted'],
  ['post_failed', { phonePush: false }, 'cannot_be_muted'],
  ['channel_login_expired', { email: false }, 'cannot_be_muted'],
  ['channel_login_expired', { email: true, popUp: true }, undefined],
  ['weekly_summary', { email: false }, undefined],
  ['weekly_summary', { popUp: true }, 'no_pop_up'],
  ['weekly_summary', { phonePush: true }, 'no_phone_push'],
  ['post_sent_back', { email: true }, 'no_email'],
  ['post_failed', {}, 'bad_request'],
  ['post_failed', { email: 'true' }, 'bad_request'],
])('the choice for %s %j is refused with %s', (event, asked, rule) => {
  expect(notificationChoice(event, asked)).toEqual(
    rule ? { ok: false, rule } : { ok: true, value: { event, ...asked } },
  )
})

test("a person's choices need every kind of each way", () => {
  const allOn = (events: readonly string[]) => Object.fromEntries(events.map(event => [event, true]))
  const choices = {
    email: allOn(EMAIL_EVENTS),
    popUp: allOn(POP_UP_EVENTS),
    phonePush: allOn(PHONE_PUSH_EVENTS),
  }
  const more = { ...choices, email: { ...choices.email, later_kind: true } }
  expect(readNotificationChoices(more)).toEqual({ ok: true, value: choices })
  const { weekly_summary: _, ...email } = choices.email
  const popUp = { ...choices.popUp, post_failed: 1 }
  expect(readNotificationChoices({ ...choices, email, popUp })).toEqual({
    ok: false,
    problems: [
      'The email choice for weekly_summary is missing.',
      'The pop-up choice for post_failed is missing.',
    ],
  })
})

test('pop-ups are the Notifications that pop up, worded as in the bell', () => {
  const notification = {
    id: 'n1',
    page: { id: 'p1', name: 'Bakery', colour: '#5b3fd9', logo: null },
    event: 'post_sent_back',
    createdAt: '2025-03-01T12:00:00.000Z',
    causedBy: { id: 'u1', username: 'ana' },
  }
  const read = readPopUps({ popUps: [7, { ...notification, event: 'post_published' }, notification] })
  const shown = read.ok ? read.value : []
  expect(shown.map(({ event }) => event)).toEqual(['post_sent_back'])
  expect(shown.map(each => popUpWords(each, Date.parse('2025-03-01T13:00:00Z'), 'UTC'))).toEqual([
    { title: 'Sent back with notes', body: 'Bakery: @ana asked for changes to A Post.' },
  ])
})

const CODE = 'aB_-'.repeat(10)
test.each([
  [`${CODE}123`, true],
  [`${CODE}12`, false],
  [`${CODE}12=`, false],
  [`${CODE}123&next=1`, false],
])('the phone code %s is taken: %s', (code, ok) => {
  const answer = { address: `https://vellora.example/phone#code=${code}`, expiresAt: '2025-03-01T12:00:00Z' }
  expect(readPhoneCode(answer).ok).toBe(ok)
})

test('the first phone that does not read is named', () => {
  const time = '2025-03-01T12:00:00Z'
  const phone = { id: 'f1', name: 'Pixel', platform: 'android', way: 'qr', addedAt: time, lastUsedAt: time }
  expect(readPhones({ phones: [phone] })).toEqual({ ok: true, value: [phone] })
  expect(readPhones({ phones: [phone, { ...phone, way: 'nfc' }, phone, {}] })).toEqual({
    ok: false,
    problems: ["Phone 2 in the online service's list is not one this version of Vellora can read."],
  })
})
