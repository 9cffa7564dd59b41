/*
 * Checks both directions of a step's result: building one from a journal entry, and reading one
 * back from unknown data with its problems listed. The rows of bad results change a few fields of
 * one small valid result, so the expected messages come from the change alone. One test feeds a
 * built result to the reader, which ties the two directions together. The rest covers the list of
 * saved steps and the wording of a refused save.
 */
import { expect, test } from 'vitest'
import { readSavedSteps, readStepResult, stepResultOf, stepSaveRefusalText } from './step-results.ts'

const DONE = { state: 'done', position: 0, attempts: 1 } as const
const READ = { ...DONE, creditsUsed: 0, error: null, text: null, assets: [], files: [] }
const FILE = { path: 'a/b', size: 1 }

/** A text of so many bytes as JSON. */
function textOf(bytes: number) {
  // The JSON around the letters, `{"a":""}`, takes 8 bytes and each é takes 2 in UTF-8, so 262144
  // bytes need (262144 - 8) / 2 = 131068 letters. A limit counted in characters would let both of
  // the big texts below pass.
  return { a: 'é'.repeat((bytes - 8) / 2) }
}

test('what a result leaves out has its usual value', () => {
  // A `null` time or size counts as absent, so the value read has no such keys.
  expect(readStepResult({ ...DONE, startedAt: null, size: null })).toEqual({ ok: true, value: READ })
})

test.each<[object, readonly string[]]>([
  [{ position: 999, activeMs: 2_592_000_000, text: textOf(262_144) }, []],
  [{ position: 1000 }, ["The step's place is not a whole number from 0 to 999."]],
  [{ attempts: 0 }, ['The tries are not a whole number from 1 to 1000.']],
  [{ text: textOf(262_146) }, ['The text is more than 262144 bytes.']],
  [{ error: 'No' }, ['A step that finished has no error.']],
  [{ state: 'failed' }, ['A step that failed says why.']],
  [{ state: 'failed', error: '  ' }, ['The error is not text.']],
  [{ state: 'failed', error: 'a'.repeat(2001) }, ['The error is more than 2000 characters.']],
  [
    { state: 'failed', error: 'No', text: {}, files: [FILE] },
    [
      'A step that failed has no text: what it wrote is not a result.',
      'A step that failed has no files: what it left is not a result.',
    ],
  ],
  [
    { state: 'running', creditsUsed: -1, startedAt: 'now', activeMs: 1.5, size: {} },
    [
      'The state is not one of done, failed.',
      'The credits are not a number from 0 to 1000000.',
      'The time the step started is not a time.',
      'The time the step worked is not a whole number of milliseconds from 0 to 2592000000.',
      "The size's unit is not one of frames, plates, bytes, characters.",
      "The size's count is not a whole number of 0 or more.",
    ],
  ],
])('a result with %j', (change, problems) => {
  const read = readStepResult({ ...DONE, ...change })
  expect(read.ok ? [] : read.problems).toEqual(problems)
})

test('a step that was cut off is kept as failed, with what it spent and ordered', () => {
  const job = { tool: 'heygen', ids: { id: 'a' }, credits: 0.1 }
  // No try is counted here, yet the result says 1, the least that reading accepts. The credits add
  // up to 0.30000000000000004 in floating point and must come out as 0.3.
  const entry = { state: 'running', attempts: 0, jobs: [job, { ...job, credits: 0.2 }] } as const
  const result = stepResultOf(3, entry, { a: 1 }, [FILE])
  expect(result).toEqual({
    ...READ,
    state: 'failed',
    position: 3,
    creditsUsed: 0.3,
    error: 'The step did not finish.',
    orders: { jobs: entry.jobs },
  })
  expect(readStepResult(result)).toEqual({ ok: true, value: result })
})

test('a finished step keeps its text and files, and not the error of an earlier try', () => {
  const entry = { state: 'done', attempts: 2, error: 'Busy', activeMs: 5 } as const
  expect(stepResultOf(0, entry, { a: 1 }, [FILE])).toEqual({
    ...READ,
    attempts: 2,
    text: { a: 1 },
    files: [FILE],
    activeMs: 5,
  })
})

test('saved steps are those of the Version asked for, each once', () => {
  const saved = { ...DONE, step: 'constructor', savedAt: '2025-03-01T12:00:00Z' }
  expect(readSavedSteps({ postId: 'p', version: 2, steps: [saved] }, 'p', 2)).toEqual({
    ok: true,
    value: [{ ...READ, step: 'constructor', savedAt: saved.savedAt }],
  })
  // The wrong Version does not end the reading: its message comes first, and those of the steps
  // follow in their order.
  const steps = [saved, saved, { ...saved, step: 'b', attempts: 0 }, { ...saved, step: '../b' }]
  expect(readSavedSteps({ postId: 'p', version: 1, steps }, 'p', 2)).toEqual({
    ok: false,
    problems: [
      'The online service answered with the steps of another Post or Version than the one asked for.',
      'Step 2 of the answer names the step constructor twice.',
      'Step 3 of the answer: The tries are not a whole number from 1 to 1000.',
      'Step 4 of the answer has no step id.',
    ],
  })
})

test('a refused save says what became of the Post', () => {
  expect(stepSaveRefusalText('not_making', 'expired')).toMatch(/^This Post Expired/)
  expect(stepSaveRefusalText('not_making', null)).toMatch(/^This Post is not being made on this computer/)
  // The Post's state changes the text of `not_making` only.
  expect(stepSaveRefusalText('not_maker', 'expired')).toMatch(/^Only the Maker/)
})
