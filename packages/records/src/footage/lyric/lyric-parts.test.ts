import { expect, test } from 'vitest'
import { clipRange, namedParts, partsThatFit } from './lyric-parts.ts'
import type { TimedLyricLine } from './lyric-timings.ts'

type Sung = readonly [start: number, end: number, more?: Partial<TimedLyricLine>]

/** A song of lines whose two words share their time. */
function song(seconds: number, ...sung: readonly Sung[]) {
  const lines = sung.map(([start, end, more], index): TimedLyricLine => {
    const middle = (start + end) / 2
    const words = [
      { word: 'la', start, end: middle, heard: true },
      { word: 'la', start: middle, end, heard: true },
    ]
    return { n: index + 1, text: 'la la', start, end, words, ...more }
  })
  return { seconds, heard: 1, lines }
}

test.each([
  ['not before the song', song(60, [0.3, 2]), {}, [0, 3]],
  ['after the line before', song(60, [1, 4.8], [5, 7]), { from: 2, to: 2 }, [4.8, 8]],
  ['with its line when the one before is still sung', song(60, [1, 6], [5, 7]), { from: 2, to: 2 }, [5, 8]],
  ['and ends before the next line', song(60, [1, 4], [4.5, 7]), {}, [0.4, 4.5]],
  ['and ends with the song', song(4.4, [1, 4]), {}, [0.4, 4.4]],
])('a clip starts %s', (_, timings, range, [start, end]) => {
  expect(clipRange(timings, { from: 1, to: 1, ...range })).toEqual({ start, end })
})

test('a clip ends with the footage', () => {
  expect(clipRange(song(60, [1, 4]), { from: 1, to: 1 }, 4.2)).toEqual({ start: 0.4, end: 4.2 })
})

const verse = { section: 'Verse', part: 1 }
const chorus = { section: 'Chorus', part: 3 }
const whole = song(
  60,
  [1, 9],
  [10, 19, verse],
  [20, 29, verse],
  [30, 39, { ...chorus, instrumentalBefore: ['Solo'] }],
  [40, 49, chorus],
)

test('a section sung again straight away is one', () => {
  expect(namedParts(whole)).toEqual([
    { from: 1, to: 1, name: 'Opening' },
    { from: 2, to: 3, name: 'Verse' },
    { from: 4, to: 5, name: 'Chorus' },
  ])
  expect(namedParts(song(60, [1, 2]))).toEqual([])
})

test.each([
  ['whole sections', {}, ['1-3 Opening Verse', '2-3 Verse', '2-5 Verse Solo Chorus', '4-5 Chorus']],
  ['single lines', { byLine: true, lastLine: 3 }, ['1-2', '1-3', '2-3']],
  ['sections that no other Post took', { used: [{ from: 3, to: 3 }] }, ['4-5 Chorus']],
  [
    'sections inside the footage',
    { footageSeconds: 15 },
    ['1-3 Opening Verse', '1-5 Opening Verse Solo Chorus'],
  ],
])('a clip may be made of %s', (_, wanted, expected) => {
  const parts = partsThatFit(whole, { minSeconds: 12, maxSeconds: 41 }, wanted)
  expect(parts.map(({ from, to, names }) => [`${from}-${to}`, ...names].join(' '))).toEqual(expected)
})

const word = (start: number, end: number, heard = true) => ({ word: 'la', start, end, heard })

test.each([
  ['squeezed together', [word(10, 10.05), word(10.05, 10.19)]],
  ['torn apart', [word(10, 11), word(15.1, 19)]],
  ['mostly guessed', [word(10, 13), word(13, 15, false), word(15, 19, false)]],
])('a line whose words are %s is in no clip', (_, words) => {
  const timings = song(60, [1, 9], [10, 19, { words }], [20, 29])
  expect(partsThatFit(timings, { minSeconds: 1, maxSeconds: 60 }).map(({ from }) => from)).toEqual([1, 3])
})
