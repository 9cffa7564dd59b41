/*
 * Tests how a take is compared with its sentence and how the narration's language is told. The
 * takes are built by said from plain text with a fixed length for each word, so every expected cut
 * can be worked out by hand.
 */
import { expect, test } from 'vitest'
import { hearSentence, narrationLanguage } from './spoken-sentence.ts'

/** Words said one after the other, each half a second long; a number in between is a pause before the next. */
function said(text: string) {
  let at = 0
  return text.split(' ').flatMap(part => {
    if (part.startsWith('+')) {
      // Number accepts the leading plus, so "+0.3" moves the clock by 0.3 and adds no word. After
      // three words the clock is at 1.5, and the next word then starts at 1.8.
      at += Number(part)
      return []
    }
    at += 0.5
    return [{ word: part, start: at - 0.5, end: at }]
  })
}

// A cut falls 0.12 seconds after the last word but not into the next: five words end at 2.5, which
// gives 2.62, while a repeat that starts at 1.5625 holds the cut there instead of at 1.62. A
// misheard last word counts when it follows within half a second: "foam" after 0.3 ends at 2.3 and
// gives 2.42, but after 0.6 it is left out and the cut stays at 1.62.
test.each<[string, string, string, object]>([
  ['numbers', 'It is 50% off', 'it is fifty percent off', { words: 4, heard: 4, keep: 2.62, clean: true }],
  ['a long number', 'two hundred and five', '205', { words: 1, heard: 1 }],
  ['no number', 'rock and roll', 'rock and roll', { words: 3, heard: 3 }],
  ['a word in two', 'a well-known hut', 'a well known hut', { words: 4, heard: 4, extras: 0 }],
  [
    'a sentence said twice',
    'the fox runs',
    'the fox runs +0.0625 the fox runs',
    { heard: 3, extras: 0, keep: 1.5625, clean: true },
  ],
  [
    'a misheard end',
    'the fox runs home',
    'the fox runs +0.3 foam +1 well',
    { heard: 3, extras: 0, keep: 2.42 },
  ],
  ['other words after a pause', 'the fox runs home', 'the fox runs +0.6 foam', { heard: 3, keep: 1.62 }],
  ['words before it', 'the fox runs home', 'so now the fox runs home', { heard: 4, extras: 2, clean: false }],
])('%s is heard as such', (_, sentence, heard, expected) => {
  expect(hearSentence(sentence, said(heard), 'en')).toMatchObject(expected)
})

// The last word heard is the fifth of eight. Three words are then missing at the end, one more
// than may be, so no end is found and there is no keep.
test('a take without the end of its sentence is not clean', () => {
  const hearing = hearSentence('one fox runs over the old hill today', said('one fox runs over the'), 'en')
  expect(hearing).toEqual({ words: 8, heard: 5, extras: 0, clean: false })
  expect(hearSentence('the fox', [], 'en')).toEqual({ words: 2, heard: 0, extras: 0, clean: false })
})

test('a sentence without words needs none', () => {
  expect(hearSentence('...!', said('well'), 'en')).toEqual({ words: 0, heard: 0, extras: 0, clean: true })
})

// In English both sides would become one number. In German "50" stays as it is and matches neither
// heard word.
test('numbers are only English', () => {
  expect(hearSentence('50', said('fifty percent'), 'de')).toMatchObject({ words: 1, heard: 0 })
})

// The script with more letters wins. The first row is a tie of four to four, and a tie goes to
// English, as does an empty text.
test.each([
  ['שלום abcd', 'en'],
  ['שלום לכם, fox', 'he'],
  ['', 'en'],
])('%j is read in %s', (narration, language) => {
  expect(narrationLanguage(narration)).toBe(language)
})
