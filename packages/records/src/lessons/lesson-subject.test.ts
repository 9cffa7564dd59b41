import { expect, test } from 'vitest'
import { aboutWhatItIsMadeOf } from './lesson-subject.ts'

test.each([
  ['Add music', true],
  ['no captions', true],
  ['Remove the logo', true],
  ["Don't use any photos", true],
  ['Please swap in a calmer track', false],
  ['use my own recorded voice', true],
  ['use a calmer voice', false],
  ['I want another song', true],
  ['I want the song louder', false],
  ['make the music louder', false],
  ['the logo is too small', false],
  ['Leave out all of the old, slow and long photos', false],
  ['בלי מוזיקה', true],
  ['תשתמש בקול שלי', true],
  ['תשתמש בקול רגוע', false],
  ['בְּלִי כְּתוּבִיּוֹת', true],
])('%j is about what a Post is made of: %s', (note, expected) => {
  expect(aboutWhatItIsMadeOf(note)).toBe(expected)
})
