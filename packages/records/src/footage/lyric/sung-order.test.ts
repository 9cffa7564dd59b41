/*
 * Runs made-up hearings against one set of lyrics, to check when repeats are written out and which
 * extra singing is reported. Words are spaced evenly by heard, so the gaps and limits in the cases
 * can be worked out by counting words.
 */
import { expect, test } from 'vitest'
import { parseLyrics } from './lyrics.ts'
import { sungAsHeard, unlistedSinging } from './sung-order.ts'

const lyrics = parseLyrics(`[Verse]
I walk alone tonight
[Solo]
[Chorus]
Sing it with me now
[Verse 2]
Nobody heard this one
[Bridge]
Hold the line for good`)
const lines = lyrics.ok ? lyrics.value : []

/** One word each half second. */
const heard = (text: string, from = 0) =>
  text.split(' ').map((word, index) => ({ word, start: from + index / 2, end: from + index / 2 + 0.4 }))

test('a line sung more often than written comes as often as it is sung', () => {
  // The second chorus has an extra "you" and the third lacks "now"; both still count, as four of
  // its five words are enough. "Nobody heard this one" is not heard and goes before the Bridge,
  // the next written line that is.
  const song =
    'I walk alone tonight sing it with me now oh sing it with you me now hold the line for good sing it with me'
  expect(sungAsHeard(lines, heard(song))).toEqual([
    { n: 1, section: 'Verse', part: 1, text: 'I walk alone tonight' },
    { n: 2, section: 'Chorus', part: 3, text: 'Sing it with me now', instrumentalBefore: ['Solo'] },
    { n: 3, section: 'Chorus', part: 3, text: 'Sing it with me now' },
    { n: 4, section: 'Verse 2', part: 4, text: 'Nobody heard this one' },
    { n: 5, section: 'Bridge', part: 5, text: 'Hold the line for good' },
    { n: 6, section: 'Chorus', part: 3, text: 'Sing it with me now' },
  ])
})

// Undefined means that the written order stands, even though two written lines were not heard.
test('lyrics that are sung as they are written stay', () => {
  expect(sungAsHeard(lines, heard('I walk alone tonight sing it with me now'))).toBeUndefined()
})

const song = heard('I walk alone tonight sing it with me now nobody heard this one hold the line for good')

// The song's 18 words end at 8.9 seconds, so singing counts until 11.9. The third case has only
// two known words of five, and the fourth leaves a gap of 1.6 seconds, which splits it into two
// single words.
test.each([
  ['an unwritten repeat', heard('sing it baby with me', 9.5), ['sing it baby with me']],
  ['a single word', heard('sing', 9.5), []],
  ['mostly other words', heard('sing something else entirely me', 9.5), []],
  ['words far apart', [...heard('sing', 9.5), ...heard('me', 11.5)], []],
  ['words long after the song', heard('sing it with me', 14), []],
])('%s after the last line', (_, more, expected) => {
  expect(unlistedSinging(lines, [...song, ...more]).map(({ words }) => words)).toEqual(expected)
})
