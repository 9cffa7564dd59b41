/*
 * Follows a step's time from past Posts to what others are told: learning a typical time, scaling
 * it by size, adding up what is left, and turning progress into a boundary. Several tests share
 * one Recipe of three steps and one set of learned times, 60 s for `voice`, 100 s for `render` and
 * none for `upload`, from which the expected numbers follow. The last tests read data from
 * outside: the step a Post is at, and an answer about past Posts.
 */
import { expect, test } from 'vitest'
import type { MakingProgress } from './making-progress.ts'
import { boundaryOf, readMakingStepNow } from './step-boundary.ts'
import type { StepSize } from './step-size.ts'
import {
  expectedStepMs,
  LEARNING,
  learnStepTimes,
  type PastPost,
  readPastPosts,
  timeLeft,
} from './step-times.ts'

const VOICE = { id: 'voice', kind: 'tool', tool: 'elevenlabs', settings: {} }
const RENDER = { id: 'render', kind: 'built_in', settings: { action: 'render' } }
const UPLOAD = { id: 'upload', kind: 'built_in', settings: { action: 'upload' } }
const STEPS = [VOICE, RENDER, UPLOAD]

function posts(step: string, ...seconds: readonly number[]): readonly PastPost[] {
  return seconds.map(worked => ({ postId: 'p', steps: [{ step, activeMs: worked * 1000 }] }))
}

function sized(seconds: number, size?: StepSize): PastPost {
  return { postId: 'p', steps: [{ step: 'render', activeMs: seconds * 1000, ...(size && { size }) }] }
}

const LEARNED = learnStepTimes([...posts('voice', 60), ...posts('render', 100)])

// An even count takes the middle of the two central values: 40, 60, 70, 90 gives 65. A time of 0
// is no sample, so [0, 50] gives 50 and [0] alone teaches nothing.
test.each([
  [[40, 90, 60], 60_000],
  [[40, 90, 60, 70], 65_000],
  [[0, 50], 50_000],
  [[0], undefined],
  [[...new Array(10).fill(1), 99, 99, 99, 99], 1000],
])('a step that took %j seconds takes %s ms', (seconds, expected) => {
  expect(expectedStepMs(learnStepTimes(posts('voice', ...seconds)), 'voice')).toBe(expected)
})

test('a step takes as long as the size of its result lets expect', () => {
  const frames = (count: number) => ({ unit: 'frames', count }) as const
  const learned = learnStepTimes([
    sized(5),
    sized(30, frames(10)),
    sized(60, frames(30)),
    sized(9, { unit: 'bytes', count: 1 }),
  ])
  // The two samples in frames took 30 / 10 = 3 s and 60 / 30 = 2 s a frame; their median of 2.5 s
  // times 20 frames is 50 s.
  expect(expectedStepMs(learned, 'render', frames(20))).toBe(50_000)
  // A unit other than the learned one falls back to the typical time: the median of 5, 9, 30 and
  // 60 s is 19.5 s.
  expect(expectedStepMs(learned, 'render', { unit: 'bytes', count: 20 })).toBe(19_500)
})

// At `voice`, 70 s is past the expected 60, so nothing is left of it and the 100 s of `render`
// remain. The untimed `upload` adds 0, because its result is not saved.
test.each([
  ['voice', 70_000, { ms: 100_000, stepMs: 0, afterMs: 100_000, longerThanUsual: true }],
  ['render', 30_000, { ms: 70_000, stepMs: 70_000, afterMs: 0, longerThanUsual: false }],
  ['upload', 9000, { ms: 0, stepMs: 0, afterMs: 0, longerThanUsual: false }],
])('at %s, worked on for %i ms, the time left is known', (step, workedMs, left) => {
  expect(timeLeft(STEPS, LEARNED, { step, workedMs })).toEqual({ state: 'known', ...left })
})

test('the time left is learned while a step that matters was never timed', () => {
  const live = { step: 'voice', workedMs: 0 }
  expect(timeLeft(STEPS, learnStepTimes(posts('voice', 60)), live)).toBe(LEARNING)
  expect(timeLeft(STEPS, learnStepTimes(posts('render', 60)), live)).toBe(LEARNING)
  expect(timeLeft(STEPS, LEARNED, { ...live, step: 'gone' })).toBe(LEARNING)
  // A time measured from the step's own progress needs no learned one: 1.4 ms rounds to 1, plus
  // 60000 for `render`.
  expect(timeLeft(STEPS, learnStepTimes(posts('render', 60)), { ...live, measuredMs: 1.4 })).toMatchObject({
    ms: 60_001,
  })
})

const EVENT: MakingProgress = {
  postId: 'p',
  version: 1,
  step: { id: 'voice', name: 'Voice', position: 0, of: 3 },
  phase: 'started',
  at: '2025-03-01T12:00:00Z',
  startedAt: '2025-03-01T12:00:00Z',
  activeMs: 20_000,
}

// With 20 s worked of the 60 for `voice`, 40 s and the 100 s of `render` make 140 s; once `voice`
// has ended, 100 s are left. An `undefined` row expects no boundary at all.
test.each<[string, Partial<MakingProgress>, object | undefined]>([
  [
    'a start',
    {},
    { expectedMs: 140_000, ring: { stepsMs: [60_000, 100_000, null], workedMs: 20_000, guessMs: 30_000 } },
  ],
  ['an end', { phase: 'ended', outcome: 'ran' }, { expectedMs: 100_000 }],
  ['a wait', { phase: 'waiting' }, { expectedMs: null }],
  ['work', { phase: 'working' }, undefined],
  ['a failure', { phase: 'ended', outcome: 'failed' }, undefined],
  [
    'the last end',
    { phase: 'ended', outcome: 'ran', step: { id: 'upload', name: 'Upload', position: 2, of: 3 } },
    undefined,
  ],
])('what the others are told of %s', (_, changes, told) => {
  const boundary = boundaryOf({ ...EVENT, ...changes }, STEPS, LEARNED)
  if (told) expect(boundary).toMatchObject(told)
  else expect(boundary).toBeUndefined()
})

test('a Recipe that is not the one being made draws no ring', () => {
  expect(boundaryOf(EVENT, STEPS.slice(0, 2), LEARNED)).not.toHaveProperty('ring')
})

// A `leftMs` of `null` reads but a missing one does not, and position 3 is out of range for 3
// steps counted from 0.
test.each([
  [{}, true],
  [{ leftMs: undefined }, false],
  [{ of: 201 }, false],
  [{ position: 3 }, false],
  [{ phase: 'working' }, false],
])('the step that a Post is at, with %j, reads: %s', (changes, reads) => {
  const now = { step: { id: 'a', name: 'A' }, position: 2, of: 3, phase: 'ended', leftMs: null }
  expect(readMakingStepNow({ ...now, ...changes })).toEqual(reads ? now : undefined)
})

test('an answer about past Posts names all that is wrong with it', () => {
  const step = { step: 'a', activeMs: 5, size: null }
  const posts = [
    { postId: 'p', steps: [step, step, { step: 'b', activeMs: -1 }, { ...step, step: 'c', size: 1 }] },
    {},
  ]
  expect(readPastPosts({ pipelineId: 'x', posts }, 'y')).toEqual({
    ok: false,
    problems: [
      'The online service answered with the Posts of another Pipeline than the one asked for.',
      'Step 2 of Post 1 of the answer names the step a twice.',
      'Step 3 of Post 1 of the answer has a time that is not a whole number of milliseconds from 0 to 2592000000.',
      'Step 4 of Post 1 of the answer: The size is not an object.',
      'Post 2 of the answer has no id.',
    ],
  })
  expect(readPastPosts({ pipelineId: 'x', posts: [{ postId: 'p', steps: [step] }] }, 'x')).toEqual({
    ok: true,
    value: [{ postId: 'p', steps: [{ step: 'a', activeMs: 5 }] }],
  })
})
