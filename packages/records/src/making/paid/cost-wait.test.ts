/*
 * Checks the wait for an extra cost from both ends: what is written must be readable again, and
 * the receipt built from it must tell rightly whether the extra can be approved. The cases change
 * one valid wait, so a failure points at the changed fields.
 */
import { expect, test } from 'vitest'
import { type CostWait, costWaitOf, overTotalReceipt, readCostWait } from './cost-wait.ts'

/**
 * In floating point 0.1 + 0.2 is not exactly 0.3, so this wait reads only because the sums are
 * rounded before they are compared.
 */
const WAIT: CostWait = {
  tool: 'heygen',
  step: 'Presenter',
  what: 'the video',
  why: 'The video would cost $0.20.',
  extra: 0.2,
  spent: 0.05,
  approved: 0.1,
  newTotal: 0.3,
  balance: null,
}

test('a cost wait reads with sums that are right to the millionth', () => {
  // The reader builds its value from the fields it knows, so the stray `more` is gone from the
  // result.
  expect(readCostWait({ ...WAIT, more: true })).toEqual({ ok: true, value: WAIT })
})

// With an extra of 0 the new total is lowered to match, so that only one problem is reported.
test.each([
  [{ balance: undefined }, ['The balance is neither an amount nor null.']],
  [{ extra: 0, newTotal: 0.1 }, ['The extra to approve is nothing.']],
  [{ newTotal: 0.4 }, ['The new total is not the approved total and the extra together.']],
  [
    { tool: 'fal', step: 'a'.repeat(101), spent: 2e9 },
    [
      'The tool is not one of higgsfield, elevenlabs, heygen.',
      'The step is not text of 1 to 100 characters.',
      'The spent is not an amount.',
    ],
  ],
])('a cost wait with %j is refused', (changes, problems) => {
  expect(readCostWait({ ...WAIT, ...changes })).toEqual({ ok: false, problems })
})

test('a wait with texts of any length, or an absurd price, is one that its reader takes', () => {
  const long = '🎬'.repeat(400)
  const wait = costWaitOf({ ...WAIT, step: `a${long}`, what: long, why: long }, -0.5)
  expect(readCostWait(wait)).toEqual({ ok: true, value: wait })
  // The extra is cut to 999,999,999.9, which together with the approved 0.1 is exactly the largest
  // amount that reads.
  const absurd = costWaitOf({ ...WAIT, extra: 5e9, newTotal: 5e9 + 0.1 }, null)
  expect(readCostWait(absurd)).toEqual({ ok: true, value: absurd })
  // The emoji takes two UTF-16 units, so a limit of 100 falls in the middle of the fiftieth: one
  // letter and 49 whole emojis remain.
  expect(wait).toMatchObject({ step: `a${'🎬'.repeat(49)}`, balance: 0 })
})

test('the extra can be approved when the balance reaches, or is not known', () => {
  expect(overTotalReceipt(WAIT, 10)).toMatchObject({
    title: 'OK $0.20 more?',
    sub: "It used $0.05 of the $0.10 you OK'd",
    newTotal: 'HeyGen up to $0.30',
    cap: 'Credit cap $10',
    canOk: true,
    shortfall: null,
    okLabel: 'OK, carry on',
  })
  // A balance equal to the extra is enough; a cent less is not.
  expect(overTotalReceipt({ ...WAIT, balance: 0.2 }).canOk).toBe(true)
  expect(overTotalReceipt({ ...WAIT, balance: 0.19 })).toMatchObject({
    canOk: false,
    shortfall: {
      lead: 'HeyGen balance is too low.',
      rest: 'The extra needs $0.20 and you have $0.19. Top up on HeyGen, then OK it.',
    },
    okLabel: 'Top up first',
  })
  expect(overTotalReceipt({ ...WAIT, tool: 'elevenlabs', extra: 1200 }, 10)).toMatchObject({
    title: 'OK 1,200 more credits?',
    cap: null,
  })
})
