/*
 * Checks that `songParts` begins its parts half a second before a sung line or word.
 */
import { expect, test } from 'vitest'
import { songParts } from './song-parts.ts'

/** Lines of four words, each line 3 seconds after the one before. */
const SUNG = Array.from({ length: 40 }, (_, place) => {
  const start = 8 + Math.floor(place / 4) * 3 + (place % 4) * 0.5
  return { word: 'la', start, end: start + 0.4, line: Math.floor(place / 4) }
})

test.each([
  [15, [7.5, 22.5]],
  [10, [7.5, 16.5, 28.5]],
  [60, [7.5]],
])('in parts of %d s, the lines of a song begin whole', (seconds, starts) => {
  expect(songParts(SUNG, seconds)).toEqual(starts)
})

test('a song that came without its lyrics has parts, too', () => {
  const heard = SUNG.map(({ word, start, end }) => ({ word, start, end }))
  expect(songParts(heard, 15)).toEqual([7.5, 22.5])
})

test('a song without words is played from its start', () => {
  expect(songParts([], 15)).toEqual([0])
})
