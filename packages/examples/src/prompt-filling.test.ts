/*
 * Pins down how a prompt's places are filled: the rounding of numbers, the doubled braces, and the
 * exact message for each kind of field that is refused.
 */
import { expect, test } from 'vitest'
import { formatLikePython } from './prompt-filling.ts'

test.each([
  [0.125, '.2f', '0.12'],
  [0.375, '.2f', '0.38'],
  [-0.125, '.2f', '-0.12'],
  [2.5, '.0f', '2'],
  [3.5, '.0f', '4'],
  [1.005, '.2f', '1.00'],
  [0.35, '.1f', '0.3'],
  [2.35, '.1f', '2.4'],
  [41.25, '.1f', '41.2'],
  [1, '.05f', '1.00000'],
  [1, '.99f', `1.${'0'.repeat(99)}`],
])('%d as %s is %s', (n, format, expected) => {
  // 0.125 and 0.375 are exact in binary, so they are true halves and go to the even digit, 0.12
  // and 0.38. 0.35 is stored a little below the half and gives 0.3, while 2.35 is stored a little
  // above it and gives 2.4.
  expect(formatLikePython(`{n:${format}}`, { n })).toBe(expected)
})

test('places are filled, doubled braces are braces, and what no place names is left alone', () => {
  const filled = formatLikePython('{{"a": {{{n}}}}} {_x1}{empty}', {
    n: 0,
    _x1: '{n} $&',
    empty: '',
    more: 1,
  })
  // The value of _x1 comes out as it went in: filled text is not searched for places again, and a
  // replacer function's result gives "$&" no special meaning.
  expect(filled).toBe('{"a": {0}} {n} $&')
})

test.each([
  ['a { b', 'The prompt has a "{" that is never closed.'],
  ['a } b', 'The prompt has a single "}".'],
  ['{}', 'The prompt has a field {} that Vellora cannot read.'],
  ['{n:5.1f}', 'The prompt has a field {n:5.1f} that Vellora cannot read.'],
  ['{ n }', 'The prompt has a field { n } that Vellora cannot read.'],
  ['{a{n}', 'The prompt has a field {a{n} that Vellora cannot read.'],
  ['{constructor}', 'The prompt has a field "constructor" that was given no value.'],
  ['{gone}', 'The prompt has a field "gone" that was given no value.'],
  ['{n:.1f}', 'The prompt formats "n" as a number, and it is not a number.'],
])('%s is refused', (template, problem) => {
  // Here n is the string '7.5', so even text that looks like a number is refused by a number
  // format.
  expect(() => formatLikePython(template, { n: '7.5', gone: undefined })).toThrow(new Error(problem))
})
