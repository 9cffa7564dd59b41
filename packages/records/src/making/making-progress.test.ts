import { expect, test } from 'vitest'
import { type MakingProgress, readMakingProgress, readStepProgress } from './making-progress.ts'
import { MOST_SAVED_ACTIVE_MS } from './step-size.ts'

const AT = '2025-03-01T12:00:00Z'
const EVENT: MakingProgress = {
  postId: 'p',
  version: 1,
  step: { id: 'voice', name: '', position: 0, of: 1 },
  phase: 'waiting',
  at: AT,
  startedAt: AT,
  activeMs: 10,
  wait: 'ai_usage',
  resumesAt: AT,
}

test.each([
  { version: 0 },
  { step: { ...EVENT.step, position: 1 } },
  { phase: 'paused' },
  { activeMs: MOST_SAVED_ACTIVE_MS + 1 },
  { startedAt: 'soon' },
])('an event with %j is none', changes => {
  expect(readMakingProgress({ ...EVENT, ...changes })).toBeUndefined()
})

test('what an event adds is left out when it does not read', () => {
  const { wait, resumesAt, ...plain } = EVENT
  const odd = { workedBefore: 11, size: { unit: 'km', count: 1 }, progress: { fill: 'a' }, outcome: 'ok' }
  expect(readMakingProgress({ ...EVENT, ...odd })).toStrictEqual(EVENT)
  expect(readMakingProgress({ ...EVENT, wait: 'credits' })).toStrictEqual({ ...plain, wait: 'credits' })
  expect(readMakingProgress({ ...EVENT, wait: 'later' })).toStrictEqual(plain)
})

test.each([
  [{ fill: 1.7 }, { fill: 1 }],
  [{ fill: -0.2 }, { fill: 0 }],
  [{ count: { unit: 'frames', done: 12, total: 10 } }, { count: { unit: 'frames', done: 10, total: 10 } }],
  [{ count: { unit: 'frames', done: 0, total: 0 } }, undefined],
  [{ etaMs: 1234.5 }, { etaMs: 1235 }],
  [{ etaMs: 1e300 }, { etaMs: MOST_SAVED_ACTIVE_MS }],
  [{ note: ' Painting. ', slowNote: '  ' }, { note: 'Painting.' }],
  [{ note: 'a'.repeat(201) }, undefined],
])('%# a step says of its progress what can be read', (said, progress) => {
  expect(readStepProgress(said)).toStrictEqual(progress)
})
