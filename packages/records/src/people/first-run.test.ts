import { expect, test } from 'vitest'
import {
  checkWizardSignUp,
  invitationTokenFrom,
  parseFirstRun,
  wizardSignUpProblemText,
} from './first-run.ts'

test.each([
  ['https://vellora.example/invitations/Ab_1-2?from=mail', 'Ab_1-2'],
  [' Ab12 ', 'Ab12'],
  ['Ab 12', null],
  ['https://vellora.example/', null],
  ['a'.repeat(201), null],
  [undefined, null],
])('the pasted Invitation %j holds the token %j', (pasted, token) => {
  expect(invitationTokenFrom(pasted)).toBe(token)
})

test('an Invitation that was typed has to read, also where none is required', () => {
  const typed = { username: 'ana', email: 'ana@example.org', password: 'long enough' }
  const optional = { invitationRequired: false }
  const problem = { field: 'invitation', rule: 'required' } as const
  expect(checkWizardSignUp(typed, optional)).toEqual({ ok: true, value: { ...typed, invitationToken: null } })
  expect(checkWizardSignUp({ ...typed, invitation: 'a b' }, optional)).toEqual({
    ok: false,
    problems: [problem],
  })
  expect(checkWizardSignUp({ ...typed, username: 'ab' })).toEqual({
    ok: false,
    problems: [{ field: 'username', rule: 'too_short' }, problem],
  })
})

test('a username problem names the characters that may stand in one', () => {
  expect(wizardSignUpProblemText({ field: 'username', rule: 'characters' })).toBe(
    'Use only letters, numbers, dots and underscores.',
  )
})

test.each([
  [{ step: 'signup' }, undefined],
  [
    { step: 'page', skipped: ['pipeline', 'ai', 'ai', 'page'], pipelineId: 'l1', checklistHidden: 'yes' },
    { step: 'page', route: 'own', skipped: ['ai', 'pipeline'] },
  ],
  [
    { step: 'done', route: 'joined', pageId: 'p1', pipelineId: 'l1', checklistHidden: true },
    { step: 'done', route: 'joined', skipped: [], pageId: 'p1', pipelineId: 'l1', checklistHidden: true },
  ],
])('the stored first run %j is read as %j', (stored, run) => {
  expect(parseFirstRun(stored)).toEqual(run)
})
