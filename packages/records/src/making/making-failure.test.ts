import { expect, test } from 'vitest'
import {
  canRetryStepNow,
  type MakingFailure,
  makingFailureOf,
  parseMakingFailureReport,
  plainFailureWhy,
  readRetryStepRefused,
  readSheetFailure,
} from './making-failure.ts'
import { readWorkingFilesDue, workingFilesAreDue } from './working-files.ts'

const FAILURE: MakingFailure = {
  kind: 'credit_cap',
  step: { id: 'plates', name: 'Plates' },
  why: 'It stopped.',
  tool: null,
  cap: 80,
}

test.each([
  ['TypeError: Higgsfield answered\r\n 402\n    at order (a.ts:1)\n    at run', 'Higgsfield answered 402.'],
  ['Is it there?', 'Is it there?'],
  ['Error: {"a":1}', 'The step did not say why.'],
  ['  \n at once', 'The step did not say why.'],
  [undefined, 'The step did not say why.'],
  ['a'.repeat(700), 'The step did not say why.'],
])('%# what a step threw is said plainly', (error, why) => {
  expect(plainFailureWhy(error)).toBe(why)
})

test.each([
  [{ kind: 'may_have_charged' }, 'A possible charge says the tool that may have charged.'],
  [{ cap: null }, 'A Credit cap stop says the cap it stopped at.'],
  [{ why: '  ' }, 'The failure needs a reason of at most 600 characters.'],
  [{ why: 'a'.repeat(601) }, 'The failure needs a reason of at most 600 characters.'],
  [
    { kind: 'late' },
    `The failure's kind is "late"; it must be one of step_failed, credit_cap, may_have_charged.`,
  ],
  [
    { remake: { id: 'a' } },
    'The step a failure makes again needs an id and a name of at most 100 characters.',
  ],
])('%# a report of a failure is refused', (changes, problem) => {
  expect(parseMakingFailureReport({ ...FAILURE, ...changes })).toEqual({ ok: false, problems: [problem] })
})

test('a failure with texts of any length is reported so that its reader takes it', () => {
  const step = { id: 'a'.repeat(300), name: 'Plate '.repeat(50) }
  const failure = makingFailureOf({ ...FAILURE, step, why: 'It broke here. '.repeat(90), remake: step })
  expect(parseMakingFailureReport(failure)).toEqual({ ok: true, value: failure })
})

test('the Post sheet shows only a failure that it can read whole', () => {
  const shown = {
    ...{ ...FAILURE, step: 'Plates', creditCap: 80, at: '2025-03-01T12:00:00Z' },
    ...{ maker: 'you', slotCame: false },
  }
  expect(readSheetFailure(shown)).toEqual(shown)
  expect(readSheetFailure({ ...shown, slotCame: undefined })).toBeUndefined()
  expect(readSheetFailure({ ...shown, cap: null })).toBeUndefined()
})

test('a stop at a Credit cap is retried only under a higher one', () => {
  expect([80, 81].map(cap => canRetryStepNow(FAILURE, cap))).toEqual([false, true])
  expect(canRetryStepNow({ kind: 'step_failed', cap: 80 }, 80)).toBe(true)
})

test('a refused Retry step is read with the state of the Post', () => {
  expect(readRetryStepRefused({ error: 'slot_came', state: 'odd' })).toEqual({
    refusal: 'slot_came',
    state: null,
  })
  expect(readRetryStepRefused({ error: 'toString' })).toBeNull()
})

test('the files of a Failed Post are kept for seven whole days', () => {
  const due = Date.parse('2025-03-08T10:00:00Z')
  const post = { pageId: 'p', postId: 'q', failedAt: '2025-03-01T10:00:00Z' }
  expect([due - 1, due].map(now => workingFilesAreDue(post.failedAt, now))).toEqual([false, true])
  expect(workingFilesAreDue('soon', due)).toBe(false)
  expect(readWorkingFilesDue({ posts: [{ ...post, postId: '../x' }, post] })).toEqual({
    ok: true,
    value: [post],
  })
})
