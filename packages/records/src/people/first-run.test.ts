import { expect, test } from 'vitest'
import { parseGuideRecord } from '../help/guides/guide-record.ts'
import {
  checkFirstPipelineGoal,
  checkWizardSignUp,
  invitationTokenFrom,
  parseFirstRun,
  pipelineNameFromGoal,
  readMadePipeline,
  readWizardChannels,
  wizardSignUpProblemText,
} from './first-run.ts'

test.each([
  ['daily tips for new runners, with a weekly recap', 'Daily tips for new runners'],
  ['night runs – every Friday', 'Night runs'],
  ['well-known trails - one a day', 'Well-known trails'],
  ['bread\u0007 and cake!\r\nsecond line', 'Bread  and cake'],
  ['...!?', 'First Pipeline'],
  [`${'word '.repeat(11)}wordwordword`, 'Word word word word word word word word word word word'],
  [`${'w'.repeat(59)}🏃 runs`, `W${'w'.repeat(58)}`],
])('the goal %j names its Pipeline %j', (goal, name) => {
  expect(pipelineNameFromGoal(goal)).toBe(name)
})

test('a goal is held to its length', () => {
  expect(checkFirstPipelineGoal(' g ')).toEqual({ ok: true, value: { goal: 'g', name: 'G' } })
  expect(checkFirstPipelineGoal('g'.repeat(501))).toEqual({ ok: false, rule: 'too_long' })
})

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

test('the wizard reads only what belongs to its Page', () => {
  const channel = { id: 'c1', pageId: 'p1', platform: 'x', name: '', state: 'connected', coverNote: '' }
  expect(readWizardChannels({ channels: [channel] }, 'p1')).toEqual({
    ok: true,
    value: [{ id: 'c1', platform: 'x', name: '', connected: true }],
  })
  expect(readWizardChannels({ channels: [channel, { ...channel, pageId: 'p2' }] }, 'p1')).toEqual({
    ok: false,
    problems: ["Channel 2 in the online service's answer is not a Channel of this Page."],
  })
  const pipeline = { id: 'l1', pageId: 'p2', name: 'Runs', goal: '' }
  expect(readMadePipeline({ pipeline }, 'p1')).toEqual({
    ok: false,
    problems: ['The online service answered with a Pipeline of another Page than the one asked for.'],
  })
})

test('the guides that a person saw are kept once each, up to a hundred', () => {
  const ids = Array.from({ length: 120 }, (_, place) => `guide-${place}`)
  expect(parseGuideRecord({ seen: ['guide-0', 'g'.repeat(41), 7, ...ids] })).toEqual({
    seen: ids.slice(0, 100),
    showOnNewScreens: true,
  })
})
