import type { SignInFailure } from '@vellora/records/people/session-state.ts'
import { expect, test } from 'vitest'
import { failureAfterChange, signInFieldError, signUpFieldError, tidyTypedUsername } from './sign-in-words.ts'

test.each([
  [' @Noa.Levi ', 'noa.levi'],
  ['Noa@Vellora.example', 'noa@vellora.example'],
  ['@', ''],
])('a username typed as %j is kept as %j', (typed, kept) => {
  expect(tidyTypedUsername(typed)).toBe(kept)
})

const invalid: SignInFailure = {
  kind: 'invalid',
  problems: [
    { field: 'password', rule: 'too_short' },
    { field: 'password', rule: 'required' },
    { field: 'login', rule: 'too_long' },
  ],
}

test.each<[string, SignInFailure, Partial<Record<'username' | 'email' | 'password' | 'invitation', string>>]>(
  [
    ['a taken username', { kind: 'taken' }, { username: 'That username is taken. Choose another.' }],
    [
      'a refused Invitation',
      { kind: 'invitation_refused', reason: 'lapsed' },
      { invitation: 'This Invitation has run out. Ask whoever sent it for a new one.' },
    ],
    ['the first problem of a field', invalid, { password: 'Use at least 10 characters.' }],
    ['an online service out of reach', { kind: 'unreachable' }, {}],
  ],
)('%s shows only in its own field', (_, failure, errors) => {
  const fields = ['username', 'email', 'password', 'invitation'] as const
  const shown = fields.flatMap(field => {
    const error = signUpFieldError(failure, field)
    return error === undefined ? [] : [[field, error]]
  })
  expect(Object.fromEntries(shown)).toEqual(errors)
})

test('a field is blamed until it is changed, and the form with its last one', () => {
  const left = failureAfterChange(invalid, 'password')
  expect([signUpFieldError(left, 'password'), signInFieldError(left, 'login')]).toEqual([
    undefined,
    'That is too long to be a username or an email.',
  ])
  expect(failureAfterChange(left, 'login')).toBeUndefined()
})

test('a login that is too long is told from one that is missing', () => {
  expect(signInFieldError(invalid, 'login')).toBe('That is too long to be a username or an email.')
})
