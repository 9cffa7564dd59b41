/*
 * Checks how the answers about a test Post are read and when a Pipeline may be turned on. Each
 * table starts from something sound, TRIAL or READY, and changes a few fields, so a result can be
 * traced to them. Several cases break two rules to fix which one is told.
 */
import { expect, test } from 'vitest'
import { checkGoLive, type GoLiveFacts, readTrialPost, readTrialStarted } from './trial-post.ts'

/**
 * As many as a Version must have; the case with four is refused.
 */
const CHECKS = Array.from({ length: 5 }, () => ({ passed: true, reason: null }))
const TRIAL = { id: 'post1', state: 'needs_approval', spent: { higgsfield: 4.5 }, made: null }
const FILE = { step: { id: 'voice', name: 'Voice' }, kind: 'voice', path: 'voice/line.mp3' }

/**
 * The second id changes the answer and not what was asked for, so 'line2' gives a mismatch.
 */
function read(trialPost: unknown, pipelineId = 'line1') {
  return readTrialPost({ pageId: 'page1', pipelineId, trialPost }, 'page1', 'line1')
}

test('all that is wrong with a test Post is named, but only for the Pipeline that was asked for', () => {
  const broken = { id: '', state: 'tested' }
  expect(read(broken)).toEqual({
    ok: false,
    problems: [
      'The test Post has no id.',
      'The test Post is in a state this app does not know.',
      "The test Post's Version cannot be read.",
    ],
  })
  // The same broken Post now gives one problem, because the ids are compared before the Post is
  // looked at.
  expect(read(broken, 'line2')).toMatchObject({ problems: [expect.stringContaining('another Pipeline')] })
  // Null says that there is no test Post; a missing one cannot be read.
  expect(read(null).ok).toBe(true)
  expect(read(undefined).ok).toBe(false)
})

// A list of files, even an empty one, takes the place of length and Checks, which those cases
// leave out. Files of null count as no files, so length and Checks are needed again.
test.each([
  ['Checks without a length', { number: 1, lengthSeconds: null, checks: CHECKS }, true],
  ['a length of 0', { number: 1, lengthSeconds: 0, checks: CHECKS }, false],
  ['four Checks', { number: 1, lengthSeconds: 9, checks: CHECKS.slice(1) }, false],
  ['no files', { number: 1, files: [] }, true],
  ['files null', { number: 1, files: null, lengthSeconds: 9, checks: CHECKS }, true],
  ['51 files', { number: 1, files: Array(51).fill(FILE) }, false],
  ['an unknown kind of file', { number: 1, files: [FILE, { ...FILE, kind: 'video' }] }, false],
])('a Version with %s reads: %j', (_, made, ok) => {
  expect(read({ ...TRIAL, made }).ok).toBe(ok)
})

/**
 * The step is too long to be taken as a step's name, so it reads as null while the pause itself
 * stands.
 */
const PAUSE = { kind: 'sign_in', tool: 'heygen', step: 'x'.repeat(101), notConnected: true }
// A failure counts only in the state 'failed', and a pause only in the state that belongs to its
// kind. That is why 'credits' gives no reason in waiting_for_tool_sign_in.
test.each([
  ['failed', { failure: { step: 'Voice', why: 'No.' } }, { kind: 'failed', step: 'Voice', why: 'No.' }],
  ['creating', { failure: { step: 'Voice', why: 'No.' } }, undefined],
  [
    'waiting_for_tool_sign_in',
    { pause: PAUSE },
    { kind: 'paused', pause: 'sign_in', tool: 'heygen', step: null, notConnected: true },
  ],
  ['waiting_for_tool_sign_in', { pause: { ...PAUSE, kind: 'credits' } }, undefined],
])('a test Post that is %s with %j stopped for its reason', (state, more, stopped) => {
  const answer = read({ ...TRIAL, state, ...more })
  expect(answer.ok && answer.value.trialPost?.stopped).toEqual(stopped)
})

test('only a test Post that is made again starts over', () => {
  // 'soon' is not a time, so pickedUpAt is left out without refusing the answer.
  const body = { postId: 'post1', state: 'creating', startOver: true, pickedUpAt: 'soon' }
  expect(readTrialStarted(body, false)).toEqual({ ok: true, value: { postId: 'post1', restarted: false } })
  expect(readTrialStarted(body, true)).toMatchObject({ value: { startOver: true } })
})

/**
 * Breaks no rule, so a refusal below comes from what its case changes.
 */
const READY: GoLiveFacts = {
  state: 'trial',
  channels: [{ state: 'connected' }],
  cadenceRows: 1,
  endDateGone: false,
  trialPost: 'needs_approval',
  clips: false,
}
// Rules are told in a fixed order: a draft without channels is 'not_trial' before 'needs', and no
// Cadence comes before an end date that has gone. Clips let a draft go live without a test Post,
// but not a paused Pipeline.
test.each([
  [{}, undefined],
  [{ state: 'draft', channels: [] }, 'not_trial'],
  [{ trialPost: null }, 'trial_not_made'],
  [{ trialPost: 'scheduled' }, 'trial_not_made'],
  [{ channels: [] }, 'needs'],
  [{ channels: [{ state: 'connected' }, { state: 'login_expired' }] }, 'needs'],
  [{ cadenceRows: 0, endDateGone: true }, 'no_cadence'],
  [{ endDateGone: true }, 'end_date_gone'],
  [{ clips: true, state: 'draft', trialPost: null }, undefined],
  [{ clips: true, state: 'paused' }, 'not_trial'],
] as const)('a Pipeline with %j goes live unless %s', (more, rule) => {
  const check = checkGoLive({ ...READY, ...more })
  expect(check.ok ? undefined : check.rule).toBe(rule)
})
