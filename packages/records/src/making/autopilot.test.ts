import { expect, test } from 'vitest'
import {
  checkSwitchOn,
  readAutopilotLock,
  readAutopilotPickUps,
  readAutopilotStop,
  readSwitchOnRefused,
  switchOnRefusalText,
} from './autopilot.ts'

const ASKED = {
  lock: { good: 3 },
  isComputer: true,
  autonomy: 'approve_first',
  maker: null,
  asker: 'ann',
} as const

test.each([
  [3, { good: 3 }],
  [4, undefined],
  [-1, undefined],
  [2.5, undefined],
])('a count of %s reads as %o', (good, lock) => {
  expect(readAutopilotLock({ good })).toEqual(lock)
})

test.each<[string, Partial<Parameters<typeof checkSwitchOn>[0]>, object]>([
  ['opens with enough good Posts', {}, { ok: true, again: false }],
  ['is locked with too few', { lock: { good: 2 } }, { ok: false, refusal: 'locked' }],
  [
    'may be switched on again by its Maker, whatever the count',
    { lock: { good: 0 }, autonomy: 'autopilot', maker: 'ann' },
    { ok: true, again: true },
  ],
  [
    'is on already for another Member',
    { autonomy: 'autopilot', maker: 'bob' },
    { ok: false, refusal: 'already_on' },
  ],
  [
    'is closed without a count, even when it is on',
    { lock: null, autonomy: 'autopilot', maker: 'ann' },
    { ok: false, refusal: 'closed' },
  ],
  ['needs a Computer', { isComputer: false }, { ok: false, refusal: 'no_computer' }],
])('Autopilot %s', (_, asked, answer) => {
  expect(checkSwitchOn({ ...ASKED, ...asked })).toEqual(answer)
})

test.each([
  [
    { error: 'locked', good: 1, maker: 7 },
    'Autopilot opens when 3 of the last 5 Posts needed nothing from you. This Pipeline has 1.',
  ],
  [
    { error: 'already_on', maker: 'studio_one' },
    "@studio_one makes this Pipeline's Posts on Autopilot already. Switch it off first to make them yourself.",
  ],
  [
    { error: 'already_on', maker: '' },
    "Another Member makes this Pipeline's Posts on Autopilot already. Switch it off first to make them yourself.",
  ],
  [{ error: 'Closed' }, undefined],
])('the refusal %o is worded', (body, sentence) => {
  const refused = readSwitchOnRefused(body)
  expect(refused ? switchOnRefusalText(refused.refusal, refused) : undefined).toBe(sentence)
})

test('pick-ups leave out the rows that do not read, also those whose ids would lead elsewhere', () => {
  const row = { pageId: 'p', pipelineId: 'l', ok: { higgsfield: 1 }, postIds: [] }
  const body = {
    pipelines: [
      { ...row, postIds: ['p1', ''] },
      { ...row, postIds: ['../../p1'] },
      { ...row, pageId: 'p/../q' },
      { ...row, ok: { credits: 1 } },
      row,
    ],
    evening: [{ ...row, postIds: ['p1'] }, null],
    readAgainAt: 'soon',
  }
  expect(readAutopilotPickUps(body)).toEqual({
    ok: true,
    value: { pipelines: [row, { ...row, postIds: ['p1'], by: 'evening' }], skipped: 5 },
  })
  expect(readAutopilotPickUps({ pipelines: [], evening: { 0: row } })).toMatchObject({
    value: { pipelines: [] },
  })
  expect(readAutopilotPickUps([row])).toMatchObject({ ok: false })
})

test('a stop is refused for one Post that does not read, not for its Maker', () => {
  const post = { id: 'a', name: 'Monday tip', slotAt: '2025-03-01T12:00:00Z', what: 'Check 3 failed' }
  const stop = { reason: 'checks', at: '2025-03-01T13:00:00Z', maker: { id: 'm' }, posts: [post] }
  expect(readAutopilotStop(stop)).toEqual({ ...stop, maker: null })
  expect(readAutopilotStop({ ...stop, posts: [post, { ...post, what: '' }] })).toBeUndefined()
})
