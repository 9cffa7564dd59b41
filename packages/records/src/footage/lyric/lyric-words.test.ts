/*
 * Checks how words become keys, how closely two keys agree, and how two lists of keys are paired.
 */
import { expect, test } from 'vitest'
import { agreement, lyricWordKey, pairWordKeys } from './lyric-words.ts'

test.each([
  ["Don't", 'dont'],
  ['ﬁre', 'fire'],
  ['שָׁלוֹם', 'שלום'],
  ['-', ''],
])('%j is compared as %j', (word, key) => {
  expect(lyricWordKey(word)).toBe(key)
})

// `aabb` and `abab` differ in two places, and keys shorter than 8 letters are allowed one change.
test.each([
  ['fox', 'fox', 2],
  ['fox', 'box', 0],
  ['light', 'lights', 1],
  ['light', 'nighs', 0],
  ['something', 'sumthing', 1],
  ['something', 'nothing', 0],
  ['aabb', 'abab', 0],
])('%j and %j agree by %i', (one, other, agreed) => {
  expect(agreement(one, other)).toBe(agreed)
  expect(agreement(other, one)).toBe(agreed)
})

test('words pair in order, the same ones before near ones', () => {
  // `light` passes over `lights`, worth 1, for the exact match worth 2; the empty key never gets a
  // partner.
  expect(pairWordKeys(['the', 'light', '', 'the', 'night'], ['the', 'lights', 'light', 'night'])).toEqual([
    0,
    2,
    undefined,
    undefined,
    3,
  ])
})
