/*
 * Checks which cost waits are accepted, which answers to an OK count as a yes, and that the text
 * of a refusal follows the state the Post is in.
 */
import { expect, test } from 'vitest'
import { costApprovalRefusalText, readOkedCost, readSheetCostWait } from './cost-approval-answers.ts'

/**
 * A wait the reader accepts: 20 approved plus 3 extra makes the new total of 23.
 */
const wait = {
  tool: 'higgsfield',
  step: 'Plates',
  what: 'Two more plates',
  why: 'The first two came out wrong.',
  extra: 3,
  spent: 20,
  approved: 20,
  newTotal: 23,
  balance: null,
}

// The first value overrides fields of a valid body. An absent cap reads as null, while a cap of
// -1, the maker 'none' or a total of 40 makes the whole result undefined.
test.each([
  [{}, { wait, creditCap: null, maker: 'you' }],
  [{ creditCap: -1 }, undefined],
  [{ maker: 'none' }, undefined],
  [{ wait: { ...wait, newTotal: 40 } }, undefined],
])('the cost wait with %j reads as %j', (given, read) => {
  expect(readSheetCostWait({ wait, maker: 'you', ...given })).toEqual(read)
})

test('an OK counts only when the Post carries on, and a refused one says what became of it', () => {
  expect(readOkedCost({ id: 'p1', state: 'creating' }, 'p1').ok).toBe(true)
  expect(readOkedCost({ id: 'p1', state: 'scheduled' }, 'p1').ok).toBe(false)
  expect(costApprovalRefusalText('not_waiting', 'unclaimed')).toBe(
    'This Post was let go. Pick it up to make it again.',
  )
  expect(costApprovalRefusalText('not_waiting', 'needs_approval')).toBe(
    'This Post is not waiting for cost approval any more. Look at it again.',
  )
})
