import { expect, test } from 'vitest'
import { isStepFinished, parseStepJournal } from './step-journal.ts'

const DONE = { state: 'done', attempts: 1 }
const FIX = { from: 'script', notes: {}, problems: [] }
const WAITING = { id: 'f', why: 'fix_cap', voice: false, fix: FIX }

test.each([
  [{}, 'The journal is not an object with steps.'],
  [{ steps: { a: null } }, 'The entry for step "a" is not an object.'],
  [
    { steps: { a: { state: 'paused', attempts: 1.5 } } },
    'The entry for step "a" has state "paused", which is not one of running, done, failed.',
  ],
  [
    { steps: { a: { ...DONE, attempts: 1.5 } } },
    'The entry for step "a" has attempts 1.5, which is not a count.',
  ],
  [
    { steps: { a: { ...DONE, jobs: [{ tool: 'heygen', credits: 1, ids: {} }] } } },
    'Job 1 of step "a" has no ids.',
  ],
  [
    { steps: { a: { ...DONE, jobs: [{ tool: 'heygen', credits: 1, ids: { job_id: [''] } }] } } },
    'Job 1 of step "a" has an id "job_id" that is not text or a list of text.',
  ],
  [
    { steps: { a: { ...DONE, ordering: { tool: 'heygen', plates: [] } } } },
    'The paid call begun by step "a" has plates that are not a list of names.',
  ],
  [
    { steps: { a: { ...DONE, assets: [{ id: 'x' }] } } },
    'The Assets chosen by step "a" cannot be read: Chosen Asset 1 has no name.',
  ],
  [
    { steps: { a: { ...DONE, aiSession: { account: 'claude', id: '-x' } } } },
    'The AI session kept by step "a" has an id that is not a plain id.',
  ],
  [
    { steps: {}, waitingFix: { ...WAITING, fix: { ...FIX, notes: { a: 1 } } } },
    "The journal's waiting fix is not { id, why, voice, fix }: Fix 1 of the journal has a note that is not text.",
  ],
  [
    { steps: {}, waitingFix: { ...WAITING, why: 'later' } },
    "The journal's waiting fix is not { id, why, voice, fix }.",
  ],
  [
    { steps: {}, fixSpent: { heygen: -1 } },
    "The journal's credits spent before are not a number of credits for each tool.",
  ],
  [{ steps: {}, fixing: false }, "The journal's fixing marker is not true."],
  [{ steps: {}, orderedAgain: 0 }, "The journal's count of Retry steps that ordered again is not a count."],
])('%# a journal is refused: %j', (journal, problem) => {
  expect(parseStepJournal(journal)).toEqual({ ok: false, problems: [problem] })
})

test('a refused journal names all that is wrong, the steps first', () => {
  const journal = { steps: { a: DONE, b: null, c: null }, fixes: [FIX, null, null], fixing: 1 }
  expect(parseStepJournal(journal)).toMatchObject({
    problems: [
      'The entry for step "b" is not an object.',
      'The entry for step "c" is not an object.',
      'Fix 2 of the journal is not { from, notes, problems }.',
      'Fix 3 of the journal is not { from, notes, problems }.',
      "The journal's fixing marker is not true.",
    ],
  })
})

test('what only informs is dropped when it does not read, and never refuses a journal', () => {
  const journal = {
    steps: {
      a: { ...DONE, jobs: [], startedAt: 'soon', activeMs: -5, size: { unit: 'km', count: 1 }, aiUse: {} },
    },
    waitingFix: { ...WAITING, cost: [{ tool: 'fal', amount: 1 }] },
    spentBefore: {},
    repairs: [null],
    bestRound: { round: 1, findings: 2, folder: 'rounds/best', saved: [] },
    unknown: true,
  }
  expect(parseStepJournal(journal)).toStrictEqual({
    ok: true,
    value: {
      steps: { a: { ...DONE, jobs: [] } },
      waitingFix: WAITING,
      spentBefore: {},
      bestRound: { round: 1, findings: 2, folder: 'rounds/best', saved: [], spent: {} },
    },
  })
})

test('a step is finished only while what it made is there', () => {
  const entry = { state: 'done', attempts: 0 } as const
  expect([
    isStepFinished(entry, true),
    isStepFinished(entry, false),
    isStepFinished(undefined, true),
  ]).toEqual([true, false, false])
})
