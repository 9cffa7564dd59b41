import { expect, test } from 'vitest'
import { balancedLines, fewestLines } from './line-breaks.ts'

const widthOf = (text: string) => text.length
const split = (text: string, count: number, limit: number) =>
  balancedLines(text.split(' '), count, limit, widthOf)

test.each([
  ['aa bb cc dd', 5, 2],
  ['aa bb cc dd', 4, 4],
  ['aa bbbbbb', 5, undefined],
  ['aaaaa bb', 5, 2],
  ['aa bb cc dd ee', 2, undefined],
])('%s takes the fewest lines of %i letters', (text, limit, count) => {
  expect(fewestLines(text.split(' '), 4, limit, widthOf)).toBe(count)
})

test.each([
  ['even lines rather than full ones', 'aaa bbb ccc ddd', 2, 11, ['aaa bbb', 'ccc ddd']],
  [
    'no word alone at the end, though it were more even',
    'aa bb cc dddddddd',
    2,
    11,
    ['aa bb', 'cc dddddddd'],
  ],
  ['a word alone at the end when two are too wide', 'aa bb cc dddddddd', 2, 9, ['aa bb cc', 'dddddddd']],
  ['the shorter last line of two equal splits', 'aaa b c d', 2, 5, ['aaa b', 'c d']],
])('%s', (_, text, count, limit, lines) => {
  expect(split(text, count, limit)).toEqual(lines)
})
