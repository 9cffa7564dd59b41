/*
 * Checks which heard words `spellingRuns` takes for a written number, and which it refuses.
 */
import { expect, test } from 'vitest'
import { spellingRuns } from './spoken-numbers.ts'

test.each([
  ['105', 'one hundred and five', true],
  ['25', 'twentyfive', true],
  ['25', 'twenty and five', false],
  ['5', 'and five', false],
  ['2000,', 'two thousand', true],
  ['2000', 'twenty hundred', true],
  ['1905', 'nineteen oh five', true],
  ['1066', 'ten sixty six', true],
  ['$1,500', 'fifteen hundred', true],
  ['12,034,001', 'twelve million and thirty four thousand and one', true],
  ['0', 'zero', true],
  ['15', 'one five', false],
  ['07', 'seven', false],
  ['3.5', 'three five', false],
  ['12,34', 'twelve thirty four', false],
])('%s is said as "%s": %s', (written, said, isSaid) => {
  const heard = said.split(' ')
  // The last list belongs to the place after the last word, so holding the full count means that
  // all the words together spell the number. A written form that is refused, such as "07", gives
  // `undefined` and counts as false.
  expect(spellingRuns(written, heard)?.at(-1)?.includes(heard.length) ?? false).toBe(isSaid)
})
