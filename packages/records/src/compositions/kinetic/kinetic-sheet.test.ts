import { expect, test } from 'vitest'
import { readKineticSheet } from './kinetic-sheet.ts'

const beat = (words: string, more = {}) => ({ words, move: 'slam', ...more })
const beats = ["It's", ' never ', 'too', 'late', 'to', 'begin'].map(words => beat(words))
const sheet = { line: " It's never too late to begin. ", beats, palette: 'ember', title: 'Begin' }

const problemsOf = (changes: object) => {
  const read = readKineticSheet({ ...sheet, ...changes }, ['ember', 'mint'])
  return read.ok ? [] : read.problems
}

test('a sheet is read with its beats trimmed and held once', () => {
  const last = beat('begin', { hold: 2 })
  expect(readKineticSheet({ ...sheet, beats: [...beats.slice(0, 5), last] }, ['ember'])).toEqual({
    ok: true,
    value: {
      line: "It's never too late to begin.",
      palette: 'ember',
      beats: [
        ...["It's", 'never', 'too', 'late', 'to'].map(words => ({ words, move: 'slam', hold: 1 })),
        { words: 'begin', move: 'slam', hold: 2 },
      ],
    },
  })
})

test.each([
  ['a beat for each word', ["It's", 'never', 'too', 'late', 'to', 'begin'], true],
  ['words cut elsewhere', ["It's never", 'too', 'late', 'to', 'be', 'gin'], false],
  ['a word cut at its apostrophe', ['It', "'s never", 'too', 'late', 'to', 'begin'], false],
  ['words in another order', ["It's", 'too', 'never', 'late', 'to', 'begin'], false],
])('%s', (_, words, spells) => {
  const problems = problemsOf({ beats: words.map(each => beat(each)) })
  expect(problems.length === 0).toBe(spells)
})

test('everything that is wrong with a sheet is reported at once', () => {
  expect(
    problemsOf({
      line: 'a'.repeat(141),
      palette: 'constructor',
      mood: '',
      beats: [beat('a b c d'), beat('unquestionably so much', { move: 'spin', hold: 3 }), { move: 'slam' }],
    }),
  ).toEqual([
    'The line has 141 characters, more than the 140 a Kinetic Reel sets.',
    'The beat sheet\'s palette "constructor" is not one of ember, mint.',
    "The beat sheet's mood is not text.",
    'The beat sheet has 3 beats; a Kinetic Reel has 6 to 14.',
    'Beat 1 ("a b c d") has 4 words; a beat has at most 3.',
    'Beat 2 ("unquestionably so much") has 22 characters; a beat has at most 18.',
    'Beat 2 has the word "unquestionably", longer than the 12 letters that fit the frame.',
    'Beat 2 has the move "spin", which is not one of slam, whip, flip, extrude.',
    'Beat 2 has hold 3, which is not 1 or 2.',
    'Beat 3 has no words.',
  ])
  expect(problemsOf({ line: 'Go.' })).toEqual([
    'The beats spell "It\'s never too late to begin", which is not the line "Go.": every word of the line lands on a beat, in its order.',
  ])
})
