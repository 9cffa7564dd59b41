/*
 * Pins down the offers and pause messages of manual-paid.ts, down to the exact words and amounts.
 * The tests build on one purse of caps, spending and balance, and each changes only the part under
 * test. toMatchObject is used where an offer carries more button fields than the test is about.
 */
import { expect, test } from 'vitest'
import { manualPaid, manualPaidMore, manualPauseWhy } from './manual-paid.ts'

const step = (tool: string, action: string, kind = 'tool') => ({
  id: 'a',
  name: 'Plates',
  kind,
  tool,
  settings: { action },
})
/**
 * A null balance skips the check for a balance that is too low, so the tests below reach the price
 * and the cap unless they set a balance.
 */
const purse = { creditCaps: { higgsfield: 80, heygen: 10 }, spent: {}, balance: null }
const plates = { ...purse, step: step('higgsfield', 'plates'), facts: { plates: 10 } }

// What the step has paid already comes off the price and never takes it below zero: 15 - 6 = 9,
// while 15 - 20 stays at 0. The last two rows give no facts, so their prices rest on the storybook
// estimate.
test.each([
  [plates, 'Paint 10 plates · 15 credits', 15],
  [{ ...plates, stepPaid: 6 }, 'Paint 10 plates · 9 credits', 9],
  [{ ...plates, stepPaid: 20 }, 'Paint 10 plates · 0 credits', 0],
  [{ ...purse, step: step('elevenlabs', 'text_to_speech') }, 'Make the voice · about 1,100 credits', 1100],
  [{ ...purse, step: step('heygen', 'video') }, 'Make the video · about $4.83', 4.83],
])('a press of a paid step %#', (asked, label, amount) => {
  expect(manualPaid(asked)).toMatchObject({ kind: 'ready', label, amount })
})

test('a press approves what the Post spent and the price', () => {
  const spent = { higgsfield: 6.1 }
  // Approved is the total for the tool, not the price alone: 6.1 + 15 = 21.1. Both sides of the
  // balance check are rounded, so 14.9999999 still covers 15.
  expect(manualPaid({ ...plates, spent, balance: 14.9999999 })).toMatchObject({
    approved: { higgsfield: 21.1 },
    balance: 'Higgsfield balance 15 credits',
  })
})

test('a press that passes the Credit cap says so first, and is an OK to that', () => {
  // 75 + 15 = 90 passes the cap of 80, yet the offer stays ready: the cap only adds a warning,
  // while a low balance blocks.
  expect(manualPaid({ ...plates, spent: { higgsfield: 75 } })).toMatchObject({
    kind: 'ready',
    approved: { higgsfield: 90 },
    overCap: {
      lead: "Plates would cost 15 credits, and 75 of the 80 credits of this Pipeline's Higgsfield credit cap are spent already.",
    },
  })
})

test('what stands in the way of a press is told', () => {
  expect(manualPaid({ ...plates, connected: false })).toMatchObject({
    why: 'not_connected',
    label: 'Connect Higgsfield first',
  })
  expect(manualPaid({ ...plates, balance: 3 })).toMatchObject({
    why: 'balance',
    label: 'Top up first',
    rest: 'Plates needs 15 credits and you have 3. Top up on Higgsfield, then press the button again.',
  })
})

test.each([
  [step('higgsfield', 'render', 'built_in'), /not a step that is paid for/],
  [step('grok', 'plates'), /painted by Grok overnight/],
  [step('canva', 'pictures'), /cannot put a price on yet/],
  [step('higgsfield', 'film'), /cannot put a price on yet/],
])('a step without a price is not offered %#', (asked, message) => {
  // toEqual also proves that an unpriced offer carries no amount or label to press on.
  expect(manualPaid({ ...purse, step: asked })).toEqual({
    kind: 'unpriced',
    message: expect.stringMatching(message),
  })
})

test('an extra is offered with the total that it leads to', () => {
  const wait = {
    tool: 'heygen',
    step: 'Presenter',
    what: 'A longer video',
    why: 'It is longer.',
    extra: 2.5,
    spent: 4,
    approved: 5,
    newTotal: 7.5,
    balance: 1,
  } as const
  // The approved total is the wait's own newTotal, not the purse's spending plus the extra. The
  // wait's balance of 1 would not cover 2.50, but only the purse's balance counts, and that is
  // null here.
  expect(manualPaidMore({ ...purse, wait })).toMatchObject({
    kind: 'ready',
    label: 'OK A longer video · $2.50',
    approved: { heygen: 7.5 },
  })
  expect(manualPaidMore({ ...purse, wait, spent: { heygen: 8 } })).toMatchObject({
    kind: 'ready',
    overCap: {
      lead: "Presenter needs $2.50 more, and $8 of the $10 of this Pipeline's HeyGen credit cap are spent already.",
    },
  })
})

test('a paid step says why it stopped at its tool', () => {
  expect(manualPauseWhy('credits', 'heygen', 'Presenter')).toMatch(/Add to it at app\.heygen\.com\//)
  expect(manualPauseWhy('sign_in', 'higgsfield', 'Plates')).toBe(
    'Plates needs Higgsfield, which is not signed in. Sign in to Higgsfield on Connections, then press the button again.',
  )
})
