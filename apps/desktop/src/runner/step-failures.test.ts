import { expect, test } from 'vitest'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import { callError } from '../tool-accounts/mcp-errors.ts'
import { failureReport } from './failure-report.ts'
import {
  AiUsageWait,
  CreditCapReached,
  costToolOf,
  FreeAllowanceUsed,
  GrokWait,
  MayHaveCharged,
  pauseKindOf,
  stepFailureOf,
  ToolPaused,
  UncollectableJob,
} from './step-failures.ts'

const IDS = { job_id: 'j' }
const WAIT = { resumesAt: '2026-01-01T00:00:00.000Z', session: undefined }

test.each([
  [new Error('Slow.'), { permanent: false }],
  ['gone', { permanent: false }],
  [new PermanentStepFailure('No.'), { permanent: true }],
  [new CreditCapReached('Cap.', 'Cap. More.'), { permanent: true, capReason: 'Cap.' }],
  [new FreeAllowanceUsed('Used.'), { permanent: true, allowanceReason: 'Used.' }],
  [new UncollectableJob('Lost.', 'heygen', IDS), { permanent: true, mayHaveCharged: 'heygen', lostJob: IDS }],
  [new GrokWait('vellora-x'), { permanent: false, grokWait: 'vellora-x' }],
  [new AiUsageWait('Full.', WAIT), { permanent: false, usage: expect.objectContaining(WAIT) }],
  [
    new ToolPaused('Empty.', 'credits', 'higgsfield', { notConnected: true }),
    { permanent: false, paused: { kind: 'credits', tool: 'higgsfield' } },
  ],
])('%s is read by its type', (thrown, failure) => {
  const error = thrown instanceof Error ? thrown.message : thrown
  expect(stepFailureOf(thrown)).toEqual({ error, ...failure })
})

const EMPTY = 'There are not enough credits.'

test.each([
  ['a pause, whatever may be charged', new ToolPaused('x', 'sign_in', 'heygen'), true, 'sign_in'],
  ['words of a call that may have run', callError(EMPTY, true), true, undefined],
  ['the same words when nothing ran', callError(EMPTY, false), true, 'credits'],
  ['words in the detail', callError('Busy.', true, { detail: 'it answered 402' }), false, 'credits'],
  ['a refused sign-in', callError('No.', false, { signInRefused: true }), false, 'sign_in'],
  ['anything else', new Error('Slow.'), false, undefined],
])('the pause of %s', (_, error, maybeCharged, kind) => {
  expect(pauseKindOf(error, { maybeCharged })).toBe(kind)
})

test('only tools that a Post may pay are cost tools', () => {
  expect(['higgsfield', 'fal', 'canva', 'toString'].map(costToolOf)).toEqual([
    'higgsfield',
    undefined,
    undefined,
    undefined,
  ])
})

const PLATES = { id: 'plates', name: 'Plates', tool: 'higgsfield' }
const VOICE = { id: 'voice', name: 'Voice', tool: 'elevenlabs' }

test.each([
  [
    PLATES,
    new CreditCapReached('Cap'),
    { higgsfield: 80 },
    { kind: 'credit_cap', why: 'Cap.', tool: 'higgsfield', cap: 80 },
  ],
  [
    VOICE,
    new CreditCapReached('Cap'),
    { higgsfield: 80 },
    { kind: 'credit_cap', tool: 'elevenlabs', cap: 80 },
  ],
  [PLATES, new CreditCapReached('Cap'), undefined, { kind: 'step_failed', tool: null, cap: null }],
  [VOICE, new MayHaveCharged('Perhaps.', 'elevenlabs'), {}, { kind: 'may_have_charged', tool: 'elevenlabs' }],
  [VOICE, new Error('    at run (x.ts:1)'), {}, { kind: 'step_failed', why: 'The step did not say why.' }],
])('a failed %j is reported', (step, thrown, caps, report) => {
  expect(failureReport(step, stepFailureOf(thrown), caps)).toMatchObject(report)
})
