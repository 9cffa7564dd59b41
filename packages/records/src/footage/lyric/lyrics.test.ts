/*
 * Pins how parseLyrics tells headings, sung lines and noise apart, and when it refuses a text. The
 * helper read joins rows with line feeds and gives back either the lines or the problems, so one
 * toEqual covers both outcomes.
 */
import { expect, test } from 'vitest'
import { parseLyrics } from './lyrics.ts'

const read = (...rows: readonly string[]) => {
  const lyrics = parseLyrics(rows.join('\n'))
  return lyrics.ok ? lyrics.value : lyrics.problems
}

test('lines are read with their sections, and with the music between them', () => {
  // The Intro opens part 1 but no sung line comes before it, so it is not reported as music.
  // Instrumental is part 3 and turns up only on the next sung line. The Outro has no line after it
  // and is lost.
  expect(
    read(
      '\uFEFFLyrics:',
      '[Intro]',
      '[Verse 1]\r',
      '  Hello   world ',
      '',
      '***',
      '[Instrumental]',
      '(Chorus x2)',
      'Sing\ragain',
      '[Outro]',
    ),
  ).toEqual([
    { n: 1, section: 'Verse 1', part: 2, text: 'Hello world' },
    { n: 2, section: 'Chorus', part: 4, instrumentalBefore: ['Instrumental'], text: 'Sing' },
    { n: 3, section: 'Chorus', part: 4, text: 'again' },
  ])
})

test.each([
  ['[Chorus x2]', 'Chorus x2'],
  ['CHORUS:', 'CHORUS'],
  ['Pre chorus', 'Pre chorus'],
  ['(Verse 2)', 'Verse 2'],
  ['Verse B x3:', 'Verse B'],
  ["בית ב'", "בית ב'"],
  ['קדם-פזמון', 'קדם-פזמון'],
  ['VerseB', 'VerseB'],
  ['Hooks', 'Hooks'],
])('%j heads a section', (row, section) => {
  expect(read(row, 'La')).toEqual([{ n: 1, section, part: 1, text: 'La' }])
})

test.each(['Chorus (x2)', 'Break me', 'Lyrics of love'])('%j is sung', row => {
  expect(read(row)).toEqual([{ n: 1, text: row }])
})

// The last case has 300 lines of 11 words, which passes the line limit and fails at 3300 words.
test.each([
  [['[Verse]', '...'], 'The lyrics have no sung line in them.'],
  [Array(301).fill('La'), "The lyrics have 301 lines; a song's lyrics have at most 300."],
  [['La', 'a'.repeat(201)], 'Line 2 is 201 characters; a lyric line has at most 200.'],
  [
    Array(300).fill('a b c d e f g h i j k'),
    "The lyrics have 3300 words; a song's lyrics have at most 3000.",
  ],
])('lyrics past a limit are refused', (rows, problem) => {
  expect(read(...rows)).toEqual([problem])
})
