import { expect, test } from 'vitest'
import { correctedLine } from './hebrew-lines.ts'

test.each([
  ['חדשים ב-Vellora?', 'חדשים ב-\u2060Vellora?'],
  ['ומ-', 'ומ-\u2060'],
  ['דו-כיווני, 3-5', 'דו-כיווני, 3-5'],
  ['Hollow Bakery · 12 דברים', 'Hollow Bakery · \u200F12 דברים'],
])('%j is set as %j, once', (text, corrected) => {
  expect(correctedLine(text)).toBe(corrected)
  expect(correctedLine(corrected)).toBe(corrected)
})
