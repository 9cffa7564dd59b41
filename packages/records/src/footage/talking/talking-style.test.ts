/*
 * Checks how a caption style is read and how it is drawn. Reading fills in what is left out and
 * lists what is wrong; drawing may then change a chosen entrance, size or colour that does not
 * suit the look. The last tests pick caption colours from those a Post is asked to have.
 */
import { expect, test } from 'vitest'
import { captionColours, talkingCaptionLook, talkingLookOf } from './talking-looks.ts'
import { DEFAULT_TALKING_STYLE, readTalkingStyle, talkingEntranceOf } from './talking-style.ts'

test('a style is filled up with what is usual, and its colours are in small letters', () => {
  expect(readTalkingStyle({})).toEqual({ ok: true, value: DEFAULT_TALKING_STYLE })
  expect(readTalkingStyle({ colour: '#FFC83D' })).toMatchObject({ value: { colour: '#ffc83d' } })
})

test('a style tells all that is wrong with it', () => {
  // Each field is wrong in its own way: null is not taken as left out, the text 'true' is not a
  // boolean, and a colour needs its # and six digits.
  const broken = { look: null, music: 'true', font: 'constructor', colour: 'ffc83d', keyColour: '#fff' }
  expect(readTalkingStyle(broken)).toEqual({
    ok: false,
    problems: [
      'The caption look null is not one Vellora has.',
      'Music is not true or false.',
      'The font "constructor" is not one Vellora has.',
      'The words\' colour "ffc83d" is not a colour like #ffc83d.',
      'The key words\' colour "#fff" is not a colour like #ffc83d.',
    ],
  })
})

test.each([
  ['sentence', 'slide', 'slide'],
  ['word_by_word', 'slide', 'fade'],
  ['typewriter', 'rise', 'fade'],
] as const)('captions shown as %s come in by %s as %s', (show, entrance, drawn) => {
  // Of these three, only captions shown by the sentence keep the entrance that was chosen; the
  // other two fall back to a fade.
  expect(talkingEntranceOf(show, entrance).id).toBe(drawn)
})

test.each([
  ['a wider font is drawn smaller', 'lit_word', { font: 'syne' }, { font: 'syne', size: 63 }],
  ["the look's own font keeps its size", 'lit_word', { colour: '#ffffff' }, { size: 125, ink: '#ffffff' }],
  ['white cannot be read on pale yellow', 'highlighter', { colour: '#ffffff' }, { ink: '#16131d' }],
  ['nor 77 grey on white', 'pills', { colour: '#777777' }, { ink: '#16131d' }],
  ["key words have the box's letters", 'pills', { keyColour: '#ffc94d' }, { box: { keyInk: '#ffc94d' } }],
  ['dark letters cannot be read on a dark line', 'typed', { keyColour: '#333333' }, { key: '#ffc94d' }],
])('%s', (_, look, chosen, drawn) => {
  const style = { ...DEFAULT_TALKING_STYLE, ...chosen }
  // Each row names only the values it is about, as toMatchObject ignores the rest of the look.
  expect(talkingCaptionLook(talkingLookOf(look), style)).toMatchObject(drawn)
})

test("whether a key colour can be read depends on the brand's colour", () => {
  const style = { ...DEFAULT_TALKING_STYLE, keyColour: '#ffffff' }
  const keyInk = (brand: string) => talkingCaptionLook(talkingLookOf('brand_box'), style, brand).box
  // White key letters are replaced by dark ones on a yellow brand box and stay white on a nearly
  // black one.
  expect([keyInk('#ffff00'), keyInk('#101010')]).toMatchObject([{ keyInk: '#16131d' }, { keyInk: '#ffffff' }])
})

// Black is passed over, white is used when no other colour will do, and a dark blue alone gives
// null.
test.each([
  [['#ffd23f'], '#ffd23f'],
  [['#000000', '#d4af37'], '#d4af37'],
  [['#ff3b30', '#ffffff'], '#ff3b30'],
  [['#000000', '#ffffff'], '#ffffff'],
  [['#1f2a5c'], null],
])('captions of a Post in %j are %s', (asked, colour) => {
  expect(captionColours(asked)).toEqual({ colour, keyColour: colour })
})

test('white captions have their key words in the other colour', () => {
  expect(captionColours(['#ffffff', '#ffd23f'])).toEqual({ colour: '#ffffff', keyColour: '#ffd23f' })
})
