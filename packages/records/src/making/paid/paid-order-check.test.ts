/*
 * Covers what is done about a paid order whose outcome is unclear: recognising that a tool is out
 * of credits, comparing the balance before and after, and finding the lost order among the recent
 * jobs. The last test checks the reader that supplies those jobs.
 */
import { expect, test } from 'vitest'
import { type RecentJob, readRecentHiggsfieldJobs } from './higgsfield-recent-jobs.ts'
import { judgeOrdering, matchRecentJobs, saysOutOfCredits } from './paid-order-check.ts'

// The number 402 counts as a status, not as a quantity: within 1402, before a decimal or ahead of
// "seconds" it must not match.
test.each([
  ['Insufficient balance', true],
  ['Not enough Higgsfield credits.', true],
  ['You have run out of credits', true],
  ['credits exhausted', true],
  ['Your credits have been used up', true],
  ['Balance is too low', true],
  ['QUOTA_EXCEEDED', true],
  ['This exceeds your monthly quota', true],
  ['payment-required', true],
  ['HTTP 402', true],
  ['Higgsfield answered: 402', true],
  ['Refused (402)', true],
  ['402 Payment', true],
  ['402.5 credits left', false],
  ['page 1402', false],
  ['It took 402 seconds', false],
  ['no creditors', false],
])('"%s" says that a tool is out of credits: %s', (text, isOut) => {
  expect(saysOutOfCredits(text)).toBe(isOut)
})

// The first pair differs by less than a millionth and counts as equal. A higher balance is no
// proof that nothing was charged, so it also sends one to the history.
test.each([
  [12.0000001, 12.0000004, { kind: 'nothing_charged' }],
  [12, 10.5, { kind: 'look_in_history', reason: 'lower' }],
  [12, 20, { kind: 'look_in_history', reason: 'higher' }],
  [undefined, 12, { kind: 'look_in_history', reason: 'unknown' }],
  [12, null, { kind: 'look_in_history', reason: 'unknown' }],
])('a balance of %s that is now %s', (before, now, verdict) => {
  expect(judgeOrdering(before, now)).toEqual(verdict)
})

const ORDERED_AT = '2025-03-01T12:00:00Z'
const FOX = { prompt: 'A fox', model: 'flux' }
/**
 * The odd spaces and the line break in the prompt must not keep it from matching "A fox".
 */
const JOB: RecentJob = {
  id: 'j',
  status: 'running',
  model: 'flux',
  prompt: ' A \n fox ',
  at: '2025-03-01T11:58:30Z',
}

// A job 90 seconds older than the order still matches; one three minutes older does not. Two equal
// orders with two equal jobs give null, since neither can be told apart.
test.each<[string, readonly (typeof FOX)[], readonly RecentJob[], readonly string[] | null]>([
  ['a job of a clock that is a little behind', [FOX], [JOB], ['j']],
  ['a job whose model is not told', [FOX], [{ ...JOB, model: null }], ['j']],
  ['none from long before', [FOX], [{ ...JOB, at: '2025-03-01T11:57:00Z' }], null],
  ['none of another model', [FOX], [{ ...JOB, model: 'klein' }], null],
  ['none that failed', [FOX], [{ ...JOB, status: 'Cancelled' }], null],
  ['nothing when two could be it', [FOX, FOX], [JOB, { ...JOB, id: 'k' }], null],
  [
    'each its own',
    [FOX, { ...FOX, prompt: 'A hen' }],
    [{ ...JOB, id: 'k', prompt: 'A hen' }, JOB],
    ['j', 'k'],
  ],
])('an order without an answer finds %s', (_, wanted, recent, found) => {
  const matches = matchRecentJobs(wanted, recent, ORDERED_AT)
  // The ids come in the order of the wanted orders, not of the recent list: j before k.
  expect(matches?.map(match => match.recent.id) ?? null).toEqual(found)
})

test("Higgsfield's jobs read in every form it has for them", () => {
  const jobs = [
    { id: 'a', params: { prompt: 'A fox', model: 'flux' }, created_at: 1_740_830_400 },
    { id: 'b', status: 'done', prompt: 'A hen', created_at: 'soon', createdAt: 0, created: ORDERED_AT },
    { status: 'done' },
  ]
  const at = '2025-03-01T12:00:00.000Z'
  expect(readRecentHiggsfieldJobs({ items: jobs })).toEqual({
    ok: true,
    value: [
      { id: 'a', status: 'unknown', model: 'flux', prompt: 'A fox', at },
      { id: 'b', status: 'done', model: null, prompt: 'A hen', at },
    ],
  })
  expect(readRecentHiggsfieldJobs({}).ok).toBe(false)
})
