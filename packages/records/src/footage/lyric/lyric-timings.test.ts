/*
 * Checks how the file of timed lyrics is read and how the settings of the step that makes it are
 * checked. The helpers build valid words and a 20-second song, so a case spells out just what
 * matters to it.
 */
import { expect, test } from 'vitest'
import { parseAlignedLyrics, parseAlignLyricsStep } from './lyric-timings.ts'

const word = (start: number, end = start + 1) => ({ word: 'la', start, end, heard: true })
const timings = (...lines: readonly unknown[]) => ({ seconds: 20, heard: 1, lines })

test('the times of a line are those of its words, and odd extras are left out', () => {
  // The line's own times of 9 are there to be ignored. Part 0 is not above 0 and the list of
  // instrumentals is empty, so both are dropped from the result.
  const line = { n: 1, part: 0, section: 'Verse', instrumentalBefore: [], text: 'la la', start: 9, end: 9 }
  const unlisted = [{ words: 'oh la', start: 12, end: 13 }, { words: 'no times' }]
  // The words run from 1 to 5 and from 2 to 3, so the line ends at 5, the latest end, and not at
  // the end of its last word.
  expect(parseAlignedLyrics({ ...timings({ ...line, words: [word(1, 5), word(2)] }), unlisted })).toEqual({
    ok: true,
    value: {
      seconds: 20,
      heard: 1,
      lines: [{ n: 1, section: 'Verse', text: 'la la', start: 1, end: 5, words: [word(1, 5), word(2)] }],
      unlisted: [{ words: 'oh la', start: 12, end: 13 }],
    },
  })
})

test.each([
  [{ ...timings(), seconds: 0 }, 'The lyric timings are not { seconds, lines } with at least one line.'],
  [
    timings({ n: 2, text: 'la', words: [word(1)] }),
    'Line 1 is not { n: 1, text, words } with at least one word.',
  ],
  [
    timings({ n: 1, text: 'la', words: [{ ...word(1), heard: 'yes' }] }),
    'Line 1 has a word that is not { word, start, end, heard }.',
  ],
  [
    timings({ n: 1, text: 'la la', words: [word(1), word(5)] }, { n: 2, text: 'la', words: [word(4)] }),
    'Line 2\'s word "la" is at 4 to 5 s, which goes back in time or past the song\'s end at 20 s.',
  ],
])('damaged timings are refused', (value, problem) => {
  expect(parseAlignedLyrics(value)).toEqual({ ok: false, problems: [problem] })
})

test("everything that is wrong with the step's settings is reported at once", () => {
  const settings = { action: 'align_lyrics', model: 'small.en' }
  // Without a `heardAtLeast` the step gets the default of 0.4.
  expect(parseAlignLyricsStep({ settings, reads: ['a', 'b'] })).toEqual({
    ok: true,
    value: { model: 'small.en', heardAtLeast: 0.4 },
  })
  // All six problems are expected: the limit of five applies to damaged timings, not to settings.
  expect(
    parseAlignLyricsStep({ settings: { model: '../big', language: 'English', heardAtLeast: 0, beam: 5 } }),
  ).toEqual({
    ok: false,
    problems: [
      'needs settings.action "align_lyrics", the action that puts the lyrics on the song (it has missing).',
      'needs settings.model, the transcriber\'s model, such as "small.en" (it has "../big").',
      'has settings.language "English", which is not a language code such as "en".',
      'has settings.heardAtLeast 0, which is not a share of the words above 0 and up to 1.',
      'has the setting "beam", which putting the lyrics on the song does not take (only model, language, heardAtLeast).',
      'reads exactly two files, the song and then the lyrics, and it reads 0.',
    ],
  })
})
