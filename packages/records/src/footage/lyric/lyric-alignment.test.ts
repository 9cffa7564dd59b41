import { expect, test } from 'vitest'
import { alignLyrics } from './lyric-alignment.ts'
import { parseAlignedLyrics } from './lyric-timings.ts'

type Word = readonly [word: string, start: number, end: number]

function align(lines: readonly string[], heard: readonly Word[], seconds = 60, heardAtLeast = 0.1) {
  return alignLyrics(
    lines.map((text, index) => ({ n: index + 1, text })),
    heard.map(([word, start, end]) => ({ word, start, end })),
    seconds,
    heardAtLeast,
  )
}

function times(lines: readonly string[], heard: readonly Word[], seconds?: number) {
  const aligned = align(lines, heard, seconds)
  return aligned.ok
    ? aligned.value.lines.map(({ words }) => words.map(({ word, start, end }) => [word, start, end]))
    : aligned.problems
}

test.each([
  [
    'before the first heard word, never before the song',
    ['one two three'],
    [['three', 0.6, 1]],
    [
      [
        ['one', 0, 0.3],
        ['two', 0.3, 0.6],
        ['three', 0.6, 1],
      ],
    ],
  ],
  [
    'after the last heard word, never past the song',
    ['one two three'],
    [['one', 59, 59.7]],
    [
      [
        ['one', 59, 59.7],
        ['two', 59.7, 59.813],
        ['three', 59.813, 60],
      ],
    ],
  ],
  [
    'by their letters between two heard words',
    ['one be seen two'],
    [
      ['one', 1, 2],
      ['two', 3.5, 4],
    ],
    [
      [
        ['one', 1, 2],
        ['be', 2, 2.5],
        ['seen', 2.5, 3.5],
        ['two', 3.5, 4],
      ],
    ],
  ],
  [
    'beside their own lines when music lies between',
    ['one two', 'alone now', 'then four'],
    [
      ['one', 1, 2],
      ['four', 12, 13],
    ],
    [
      [
        ['one', 1, 2],
        ['two', 2, 2.35],
      ],
      [
        ['alone', 2.35, 8.163],
        ['now', 8.163, 11.65],
      ],
      [
        ['then', 11.65, 12],
        ['four', 12, 13],
      ],
    ],
  ],
  [
    'also in a line of which a small word alone was heard, maybe in the next one',
    ['one two', 'and then', 'stay now'],
    [
      ['two', 2, 3],
      ['and', 4.3, 4.4],
      ['stay', 4.4, 5],
      ['now', 5, 6],
    ],
    [
      [
        ['one', 1.65, 2],
        ['two', 2, 3],
      ],
      [
        ['and', 3, 3.6],
        ['then', 3.6, 4.4],
      ],
      [
        ['stay', 4.4, 5],
        ['now', 5, 6],
      ],
    ],
  ],
  [
    'after the small word that alone was heard of their line, where it leaves room for them',
    ['one two', 'and then', 'stay now'],
    [
      ['two', 2, 3],
      ['and', 5, 5.3],
      ['stay', 6, 7],
      ['now', 7, 8],
    ],
    [
      [
        ['one', 1.65, 2],
        ['two', 2, 3],
      ],
      [
        ['and', 5, 5.3],
        ['then', 5.3, 6],
      ],
      [
        ['stay', 6, 7],
        ['now', 7, 8],
      ],
    ],
  ],
] satisfies [string, string[], Word[], Word[][]][])(
  'unheard words are timed %s',
  (_, lines, heard, expected) => {
    expect(times(lines, heard)).toEqual(expected)
  },
)

test('times never go back or past the end, and what is written can be read again', () => {
  const aligned = align(
    ['one two', 'three & four'],
    [
      ['one', 5, 6],
      ['two', 4, 4.5],
      ['three', 6, 12],
      ['four', 11, 12],
    ],
    10.0004,
  )
  expect(aligned).toMatchObject({
    value: {
      seconds: 10,
      heard: 1,
      lines: [
        {
          start: 5,
          end: 6,
          words: [
            { start: 5, end: 6 },
            { start: 5, end: 5 },
          ],
        },
        { start: 6, end: 10, words: [{ end: 10 }, { word: '&', heard: false }, { start: 10, end: 10 }] },
      ],
    },
  })
  expect(aligned.ok && parseAlignedLyrics(JSON.parse(JSON.stringify(aligned.value)))).toEqual(aligned)
})

test('too few heard words mean that the lyrics may be those of another song', () => {
  const words = Array.from({ length: 20 }, (_, n) => `word${String.fromCharCode(97 + n).repeat(4)}`)
  const heard = (count: number) => words.slice(0, count).map((word, n): Word => [word, n, n + 1])
  expect(align([`${words.join(' ')} &`], heard(8), 60, 0.4)).toMatchObject({ value: { heard: 0.4 } })
  expect(align([words.join(' ')], heard(7), 60, 0.4)).toMatchObject({
    problems: [
      expect.stringContaining(
        'heard 7 of the 20 words of the lyrics (35%), and the timings need at least 40%',
      ),
    ],
  })
})
