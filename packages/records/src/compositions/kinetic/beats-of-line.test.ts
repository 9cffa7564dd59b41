import { expect, test } from 'vitest'
import { mendedSheet, withBeatsOfLine } from './beats-of-line.ts'
import { readKineticSheet } from './kinetic-sheet.ts'

const CUT = ['Flour.', 'Water.', 'Salt.', 'And one', 'more thing:', 'a whole night.']
const beats = CUT.map((words, at) => ({
  words,
  move: at === 5 ? 'extrude' : 'slam',
  ...(at === 5 && { hold: 2 }),
}))
const sheet = { line: CUT.join(' '), beats, palette: 'ember', title: 'Bread' }

test.each([
  [
    'words replaced one by one',
    'Clay. Water. Fire. And one more thing: a whole day.',
    ['Clay.', 'Water.', 'Fire.', 'And one', 'more thing:', 'a whole day.'],
  ],
  [
    'a longer line',
    'Flour, water and salt, and then one more thing that nobody sells: a whole long night.',
    'cut',
  ],
  ['one word a beat', 'Six words are just enough here.', 'cut'],
  ['the same words with other signs', 'Flour, water, salt - and one more thing: a whole night!', CUT],
])('a changed line changes its beats: %s', (_, line, cut) => {
  const changed = withBeatsOfLine({ ...sheet, line })
  const read = readKineticSheet(changed.ok && changed.value, ['ember'])
  expect(read).toMatchObject({ ok: true })
  if (!read.ok) return
  expect(read.value.beats.at(-1)).toMatchObject({ move: 'extrude', hold: 2 })
  if (cut !== 'cut') expect(read.value.beats.map(({ words }) => words)).toEqual(cut)
  expect(readKineticSheet(mendedSheet({ ...sheet, line }), ['ember'])).toEqual(read)
})

test.each([
  ['Bread takes time.', 'at least 6 words'],
  ['Good bread is an extraordinarily slow thing.', '"extraordinarily" is too long'],
  [`${'wonderful '.repeat(15)}day`, 'too long'],
])('"%s" is refused with what it has to be', (line, why) => {
  expect(withBeatsOfLine({ ...sheet, line })).toEqual({ ok: false, problems: [expect.stringContaining(why)] })
  expect(mendedSheet({ ...sheet, line })).toEqual({ ...sheet, line })
})
