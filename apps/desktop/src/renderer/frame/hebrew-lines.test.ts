import { expect, test } from 'vitest'
import { correctedLine, correctedStart } from './hebrew-lines.ts'

test.each([
  ['חדשים ב-Vellora?', 'חדשים ב-\u2060Vellora?'],
  ['ומ-', 'ומ-\u2060'],
  ['דו-כיווני, 3-5', 'דו-כיווני, 3-5'],
  ['Hollow Bakery · 12 דברים', 'Hollow Bakery · \u200F12 דברים'],
  ['חלה.mp4 · 1080×1920 · 741 KB', 'חלה.mp4 · \u200F\u200E1080×1920 · \u200F\u200E741 KB'],
])('%j is set as %j, once', (text, corrected) => {
  expect(correctedLine(text)).toBe(corrected)
  expect(correctedLine(corrected)).toBe(corrected)
})

test.each([
  ['Vellora לא הצליחה להכין טיוטה', '\u200FVellora לא הצליחה להכין טיוטה'],
  ['“Loaflist” של המאפייה', '\u200F“Loaflist” של המאפייה'],
  [
    'Claude נעצר: \u2068There is no such model.\u2069',
    '\u200FClaude נעצר: \u2068There is no such model.\u2069',
  ],
  ['הסרט של Loaflist', 'הסרט של Loaflist'],
  ['Good bread, or לחם in Hebrew', 'Good bread, or לחם in Hebrew'],
  ['Hollow Bakery', 'Hollow Bakery'],
])('%j begins as %j, once', (text, corrected) => {
  expect(correctedStart(text)).toBe(corrected)
  expect(correctedStart(corrected)).toBe(corrected)
})
