import { readOwnComputers } from '@vellora/records/accounts/computers.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { sentence, type Wording } from '@vellora/records/core/sentence.ts'
import {
  type NotificationChoice,
  readNotificationChoices,
} from '@vellora/records/notifications/notification-choices.ts'
import { readPhoneCode, readPhones } from '@vellora/records/people/phone.ts'
import { type EmailChange, type PasswordChange, readSavedProfile } from '@vellora/records/people/profile.ts'
import { onlineAnswered } from '../session/failure-sentences.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { type OnlineCall, onlineCalls, type Refusals } from '../session/online-calls.ts'

export type SettingsSource = ReturnType<typeof onlineSettings>

const SESSION_REFUSED = 'The online service refused this change'
const NOT_ACCEPTED =
  'The online service did not accept that. Update Vellora; if it is up to date, the online service is at fault.'
const USERNAME_TAKEN = 'That username belongs to someone else.'
const EMAIL_TAKEN = 'That email belongs to someone else.'
const WAIT_IN_MINUTES_FROM = 120

/** Of what takes a password, or sends an email. */
const LIMITED: Refusals = {
  '403 wrong_password': 'That is not your password.',
  429: (_, { retryAfter }) => new LibraryCacheError(tooManyTries(retryAfter), true),
}

/** The person's own account at the online service: Notification choices, profile, phones and other Computers. */
export function onlineSettings(deps: SourceDependencies) {
  const online = onlineCalls(deps, { forbidden: SESSION_REFUSED })

  const saveProfile = (call: OnlineCall) =>
    online.read({ ...call, refusals: { ...LIMITED, ...call.refusals } }, readSavedProfile, 'who you are now')

  function changeProfile(field: string, json: object, what: string, taken = USERNAME_TAKEN) {
    return saveProfile({
      method: 'PUT',
      path: `/profile/${field}`,
      json,
      what,
      refusals: { 400: NOT_ACCEPTED, 409: taken },
    })
  }

  /** What is gone already counts as removed. */
  async function remove(list: string, id: string, what: string): Promise<void> {
    const path = `/${list}/${encodeURIComponent(id)}`
    await online.send({ method: 'DELETE', path, what, success: [204], reads: ['404 not_found'] })
  }

  return {
    notificationChoices: () =>
      online.read(
        { method: 'GET', path: '/notification-settings', what: 'read your Notification settings' },
        readNotificationChoices,
        'your Notification settings',
      ),
    async chooseNotification(event: string, choice: Omit<NotificationChoice, 'event'>): Promise<void> {
      const what = 'save your Notification settings'
      const path = `/notification-settings/${event}`
      const { status, body } = await online.send({ method: 'PUT', path, json: choice, what })
      if (fieldsOf(body).event !== event) throw onlineAnswered(status, what, true)
    },
    changeDisplayName: (displayName: string) =>
      changeProfile('display-name', { displayName }, 'save your name'),
    changeUsername: (username: string) => changeProfile('username', { username }, 'save your username'),
    changeEmail: (change: EmailChange) => changeProfile('email', change, 'change your email', EMAIL_TAKEN),
    sendConfirmationAgain: () =>
      saveProfile({
        method: 'POST',
        path: '/profile/email/confirmation',
        json: {},
        what: 'send the link again',
      }),
    async changePassword(change: PasswordChange): Promise<void> {
      await online.send({
        method: 'PUT',
        path: '/profile/password',
        json: change,
        what: 'change your password',
        success: [204],
        refusals: { ...LIMITED, 400: NOT_ACCEPTED },
      })
    },
    newPhoneCode: () =>
      online.read(
        { method: 'POST', path: '/phones/codes', what: 'make a code for your phone', success: [201] },
        readPhoneCode,
        'a code for your phone',
      ),
    phones: () =>
      online.read(
        { method: 'GET', path: '/phones', what: 'read your phones' },
        readPhones,
        'the list of your phones',
      ),
    removePhone: (id: string) => remove('phones', id, 'remove your phone'),
    otherComputers: () =>
      online.read(
        { method: 'GET', path: '/computers', what: 'read your computers' },
        readOwnComputers,
        'the list of your computers',
      ),
    signOutComputer: (id: string) => remove('computers', id, 'sign out your computer'),
  }
}

function tooManyTries(retryAfter: string | null): Wording {
  const seconds = Number(retryAfter)
  if (!Number.isFinite(seconds) || seconds <= 0) return 'Too many tries. Wait a minute and try again.'
  return seconds < WAIT_IN_MINUTES_FROM
    ? sentence('Too many tries. Wait {seconds} seconds and try again.', { seconds })
    : sentence('Too many tries. Wait {minutes} minutes and try again.', { minutes: Math.ceil(seconds / 60) })
}
