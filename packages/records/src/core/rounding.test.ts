import { expect, test } from 'vitest'
import { roundHalfEven, roundTo4 } from './rounding.ts'

test.each([
  [2.5, 2],
  [3.5, 4],
  [-2.5, -2],
  [2.51, 3],
])('%d rounds to %d', (value, rounded) => {
  expect(roundHalfEven(value)).toBe(rounded)
})

test.each([
  [0.12345, 0.1235],
  [0.00005, 0.0001],
  [0.03125, 0.0312],
  [0.09375, 0.0938],
  [-0.03125, -0.0312],
])('%f is %f to four places', (value, rounded) => {
  expect(roundTo4(value)).toBe(rounded)
})
