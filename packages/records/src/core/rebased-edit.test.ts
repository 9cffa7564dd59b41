import { expect, test } from 'vitest'
import { rebasedBasis, rebasedEdit, replacesOthers } from './rebased-edit.ts'

const before = { label: true, size: 'small', rules: { themes: ['craft', 'patience'], rest: 2 } }

test.each([
  [
    'another field',
    { ...before, size: 'large' },
    { ...before, label: false },
    { ...before, size: 'large', label: false },
    false,
  ],
  [
    'the same field',
    { ...before, size: 'large' },
    { ...before, size: 'medium' },
    { ...before, size: 'large' },
    true,
  ],
  [
    'the same list',
    { ...before, rules: { themes: ['patience', 'mornings'], rest: 2 } },
    { ...before, rules: { themes: ['craft', 'patience', 'summer'], rest: 3 } },
    { ...before, rules: { themes: ['patience', 'summer', 'mornings'], rest: 3 } },
    false,
  ],
])('an edit keeps what somebody else saved in %s', (_, edited, saved, expected, replaces) => {
  expect(rebasedEdit(before, edited, saved)).toEqual(expected)
  expect(replacesOthers(before, edited, saved)).toBe(replaces)
  // Typing on does not hide it.
  expect(replacesOthers(rebasedBasis(before, edited, saved), expected, saved)).toBe(replaces)
})
