import { expect, test } from 'vitest'
import { fitLine } from './line-fitting.ts'

test.each([
  ['one  two\nthree', 7, 'one two'],
  ['one two three', 6, 'one'],
  ['abcdefghij', 4, 'abcd'],
  ['abc😀', 4, 'abc'],
  [`one${' '.repeat(50)}two`, 7, 'one two'],
])('%j in %i characters is %j', (text, most, fitted) => {
  expect(fitLine(text, most)).toBe(fitted)
})
