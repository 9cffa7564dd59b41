import { expect, test } from 'vitest'
import { readPlateList } from './plate-list.ts'

function problemsOf(...plates: unknown[]): readonly string[] {
  const read = readPlateList(JSON.stringify({ plates }))
  return read.ok ? [] : read.problems
}

test('a plate list gives what is to be painted and nothing else', () => {
  const plate = { name: 'Intro-1', prompt: 'A dog.', place: 'top', seed: -7, character: true }
  const read = readPlateList(
    JSON.stringify({
      plates: [
        { ...plate, more: 1 },
        { name: '2', prompt: 'A cat.' },
      ],
    }),
  )
  expect(read).toEqual({ ok: true, value: [plate, { name: '2', prompt: 'A cat.' }] })
})

test.each([
  ['{', /is not JSON/],
  ['{"plates": {}}', /no "plates" list/],
  ['{"plates": []}', /no plates to paint/],
])('%s is refused whole', (text, problem) => {
  expect(readPlateList(text)).toEqual({ ok: false, problems: [expect.stringMatching(problem)] })
})

test.each([
  [null, 'Plate 1 is not an object with a name and a prompt.'],
  [{ name: '../up', prompt: 'x' }, /^Plate 1 has a name \("\.\.\/up"\)/],
  [{ name: 'COM3', prompt: 'x' }, /not a name a computer keeps for a device/],
  [{ name: 'a'.repeat(65), prompt: 'x' }, /not a plain file name/],
  [{ name: 'a', prompt: ' ', place: 3 }, 'Plate 1 ("a") has no prompt, as text.'],
  [{ name: 'a', prompt: 'x', place: 3, seed: 0.5 }, 'Plate 1 ("a") has a place that is not text.'],
  [{ name: 'a', prompt: 'x', seed: 2 ** 53 }, 'Plate 1 ("a") has a seed that is not a whole number.'],
  [{ name: 'a', prompt: 'x', character: 1 }, 'Plate 1 ("a") has a character that is not true or false.'],
])('%j is refused for its first fault', (plate, problem) => {
  expect(problemsOf(plate).join()).toMatch(problem)
})

test('names that a disk may take for one are refused, and a bad plate takes no name', () => {
  const plates = [{ name: 'intro' }, { name: 'Intro', prompt: 'x' }, { name: 'intro', prompt: 'y' }]
  expect(problemsOf(...plates)).toEqual([
    'Plate 1 ("intro") has no prompt, as text.',
    'Plate 3 has the name "intro", which Plate 2 has too, so one would be painted over the other.',
  ])
})
