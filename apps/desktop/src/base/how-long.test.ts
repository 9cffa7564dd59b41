/*
 * Pins the wording at its edges: singular and plural, tenths below a minute, and 59,949 against
 * 59,950 ms, where rounding reaches a minute.
 */
import { expect, test } from 'vitest'
import { howLong } from './how-long.ts'

test.each([
  [0, '0 seconds'],
  [100, '0.1 seconds'],
  [1000, '1 second'],
  [59_949, '59.9 seconds'],
  [59_950, '1 minute'],
  [61_000, '1 minute 1 second'],
  [90_000, '1 minute 30 seconds'],
  [7_200_000, '120 minutes'],
])('%i ms are %s', (ms, words) => {
  expect(howLong(ms)).toBe(words)
})
