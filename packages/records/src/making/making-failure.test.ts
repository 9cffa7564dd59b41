import { expect, test } from 'vitest'
import { asSentence, sentence, sentences } from '../core/sentence.ts'
import { addWords, spokenIn } from '../core/words.ts'
import {
  canRetryStepNow,
  type MakingFailure,
  makingFailureOf,
  parseMakingFailureReport,
  plainFailureWhy,
  readRetryStepRefused,
  readSheetFailure,
} from './making-failure.ts'
import { whyInLanguage } from './stop-reason.ts'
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

test('a failure says why in Hebrew too, also what a tool said and what it cost', () => {
  addWords('he', {
    '{name} could not make the {what}: {said}': '{name} לא הצליח ליצור את ה{what}: {said}',
    narration: 'קריינות',
    'It cost nothing.': 'זה לא עלה כלום.',
  })
  const form = '{name} could not make the {what}: {said}'
  const values = { name: 'ElevenLabs', what: asSentence('narration'), said: 'Voice is gone.' }
  const failure = makingFailureOf({ ...FAILURE, why: sentences(sentence(form, values), 'It cost nothing.') })
  const { why, whyHe } = failure
  expect(why).toBe('ElevenLabs could not make the narration: Voice is gone. It cost nothing.')
  expect(whyHe).toBe('ElevenLabs לא הצליח ליצור את הקריינות: Voice is gone. זה לא עלה כלום.')
  expect(parseMakingFailureReport(failure)).toEqual({ ok: true, value: failure })
  expect([whyInLanguage(why, whyHe), spokenIn('he', () => whyInLanguage(why, whyHe))]).toEqual([why, whyHe])
  expect(makingFailureOf({ ...FAILURE, why: 'Nobody knows these words.' })).not.toHaveProperty('whyHe')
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
