import { expect, test } from 'vitest'
import { isRateLimit } from '../ai/rate-limit.ts'
import { readHiggsfieldBalance } from './higgsfield-balance.ts'
import { howManyToOrder, pauseAfterRefusals, readSubmittedPlates } from './plate-orders.ts'

const FACTS = { waiting: 10, inFlight: 0, spent: 0, price: 1.5, cap: 80 }

test.each([
  ['the last plate that the cap pays for', { spent: 78.5 }, { count: 1 }],
  ['a sum that comes out a hair short', { price: 0.1, cap: 0.3 }, { count: 3 }],
  ['what may be in flight', { inFlight: 3 }, { count: 5 }],
  ['nothing while enough are in flight', { inFlight: 9 }, { count: 0 }],
  ['what the Maker agreed to', { approved: 3 }, { count: 2 }],
  ['no more than wait', { waiting: 2 }, { count: 2 }],
  ['free plates after all money is spent', { price: 0, spent: 80, approved: 10 }, { count: 8 }],
  [
    'an OK for all that the cap still allows',
    { spent: 74, approved: 74 },
    { needsApproval: { plates: 4, extra: 6 } },
  ],
  [
    'the cap before any OK',
    { spent: 95, cap: 96, fixes: 16, approved: 0 },
    {
      capReached:
        'Higgsfield credit cap reached (95 of 80 and 16 for fixes): the next plate costs 1.5, which would pass it.',
    },
  ],
])('an order takes %s', (_, facts, decision) => {
  expect(howManyToOrder({ ...FACTS, ...facts })).toEqual(decision)
})

test('each refused order waits longer, up to a minute', () => {
  expect([0, 1, 2, 3, 4, 5, 50].map(pauseAfterRefusals)).toEqual([
    5000, 5000, 10_000, 20_000, 40_000, 60_000, 60_000,
  ])
})

test('every plate of an order gets its fate, whatever the order of the answer', () => {
  const jobs = [
    { index: 4, error: 'Too Many Requests' },
    { index: 2, job_id: 'j2' },
    { index: 2, job_id: 'other' },
    { index: 3, error: { message: 'No faces.' }, status: 400 },
    { index: 5, status: 500 },
    { index: 6, error: { code: '429' } },
    null,
  ]
  expect(readSubmittedPlates({ jobs }, [2, 3, 4, 5, 6, 7])).toEqual([
    { kind: 'job', jobId: 'j2' },
    { kind: 'rejected', why: 'No faces.' },
    { kind: 'refused', why: 'Too Many Requests' },
    { kind: 'rejected', why: '500' },
    { kind: 'refused', why: 'it gave no reason' },
    { kind: 'unclear' },
  ])
  expect(readSubmittedPlates('?', [0])).toEqual([{ kind: 'unclear' }])
})

test.each([
  ['429', true],
  ['answered 429.', true],
  ['Slow down (429)', true],
  ['rate_limit_exceeded', true],
  ['HTTP 4291', false],
  ['error 429.5', false],
  ['It costs 429 credits', false],
])('%s speaks of a rate limit: %s', (text, isOne) => {
  expect(isRateLimit(text)).toBe(isOne)
})

test('a balance is the first number told, which no debt may be', () => {
  expect(readHiggsfieldBalance({ credits: 'many', balance: 12.5 })).toEqual({ ok: true, value: 12.5 })
  expect(readHiggsfieldBalance({ credits: -1, balance: 12 })).toEqual({
    ok: false,
    problems: [
      'Higgsfield did not say how many credits there are (it answered {"credits":-1,"balance":12}).',
    ],
  })
})
