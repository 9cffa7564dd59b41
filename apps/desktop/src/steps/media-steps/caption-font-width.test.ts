import { expect, test } from 'vitest'
import { captionFontWidth } from './caption-font-width.ts'

test.each([
  ['Hello world', 44, 188],
  ['Hello world', 32, 133],
  ['ok✓', 44, 62],
  ['🙂', 44, 22],
  ['é\u0301', 44, 21],
  ['', 24, 0],
])('%j at %d px is %d px wide', (text, size, width) => {
  expect(captionFontWidth(text, size)).toBe(width)
})

test.each([
  ['היה היה פעם יער שקט.', 445.5],
  ['שָׁלוֹם עֲלֵיכֶם', 238.7],
])('%s is measured as wide as a canvas draws it in the Hebrew font', (text, drawn) => {
  expect(captionFontWidth(text, 44) / drawn).toBeCloseTo(1, 1.7)
})

test.each([23, 44.5])('a size of %d was never measured', size => {
  expect(() => captionFontWidth('a', size)).toThrow(`at 24 to 72 pixels, not at ${size}.`)
})
