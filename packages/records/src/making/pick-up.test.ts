import { expect, test } from 'vitest'
import {
  eveningOkRefusalText,
  pickUpRefusalText,
  pickUpTonightBellText,
  readEveningOkRefused,
  readEveningPickUp,
  readPickedUp,
  readPickUpRefused,
} from './pick-up.ts'

const AT = '2025-03-01T12:00:00Z'

test('a pick-up is an answer about the Post asked for, being made', () => {
  const pickedUp = { id: 'p', state: 'creating', pickedUpAt: AT }
  expect(readPickedUp(pickedUp, 'p')).toEqual({ ok: true, value: pickedUp })
  expect(readPickedUp({ id: 'q', state: 'unclaimed' }, 'p')).toEqual({
    ok: false,
    problems: [
      'The online service answered with another Post than the one asked for.',
      'The Post is not being made in the answer.',
      'The answer has no time.',
    ],
  })
})

test('a refused pick-up says what became of the Post', () => {
  const refused = readPickUpRefused({ error: 'not_unclaimed', state: 'published' })
  expect(refused && pickUpRefusalText(refused.refusal, refused.state)).toMatch(/^This Post is already made/)
  expect(pickUpRefusalText('not_unclaimed', null)).toMatch(/^Someone has picked this Post up/)
})

test('nobody said OK to the evening pick-up only when the answer says so', () => {
  const on = { maker: { id: 'm', username: 'ann' }, since: AT, ok: { higgsfield: 1 } }
  expect(readEveningPickUp({ eveningPickUp: on })).toEqual(on)
  expect(readEveningPickUp({ eveningPickUp: null })).toBeNull()
  expect(readEveningPickUp({})).toBeUndefined()
  expect(readEveningPickUp({ eveningPickUp: { ...on, ok: { canva: 1 } } })).toBeUndefined()
})

test('a refused evening OK names who gave theirs', () => {
  const refused = readEveningOkRefused({ error: 'other_maker', maker: 'ann' })
  expect(refused && eveningOkRefusalText(refused.refusal, refused.maker)).toMatch(/^@ann said OK/)
  expect(eveningOkRefusalText('other_maker', null)).toMatch(/^Another Member said OK/)
})

test('the bell names the Slot when there is one', () => {
  expect(pickUpTonightBellText({ post: '"Tip"', slot: 'tomorrow 07:00' })).toMatch(
    /^Pick up "Tip" \(tomorrow 07:00\) by 21:00/,
  )
  expect(pickUpTonightBellText({ post: '"Tip"', slot: null })).toMatch(/^Pick up "Tip" by 21:00/)
})
