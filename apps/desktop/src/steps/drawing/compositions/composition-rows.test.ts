import { expect, test } from 'vitest'
import { wrapWords } from './composition-rows.ts'

test.each([
  ['Skip the line', 9, 'Skip / the line'],
  ['Baked in the old oven', 15, 'Baked in / the old oven'],
  ['Warm, and with your name on it', 23, 'Warm, and / with your name on it'],
  ['Take the sourdough', 10, 'Take the / sourdough'],
  ['The day begins', 10, 'The day / begins'],
  ['Bread is back', 9, 'Bread / is back'],
])('"%s" breaks before a word that belongs to the next one, where that fits', (text, most, rows) => {
  const broken = wrapWords(text, most, row => row.length)
  expect(broken.map(row => row.join(' ')).join(' / ')).toBe(rows)
})
