/*
 * Checks how a narration becomes timed captions and how each caption is fitted into its box. A
 * made-up letter width and round rules let the expected pixels be worked out by hand. Some tests
 * call captionBox with one text, others pass evenly timed words through sentenceCaptions, and the
 * last checks how a safe area is read.
 */
import { expect, test } from 'vitest'
import { readSafeArea } from '../../text-style/safe-area.ts'
import { captionBox, sentenceCaptions } from './reel-captions.ts'

/** Every letter is as wide as half the type is high, so a line of 1000 px holds 50 letters at 40 px. */
const width = (text: string, size: number) => ([...text].length * size) / 2
const rules = {
  height: 1920,
  safe: { left: 40, right: 1040, top: 200, bottom: 1600 },
  size: 40,
  line: 50,
  tracking: 0,
}

const spoken = (text: string, seconds = 0.5) =>
  text.split(' ').map((word, index) => ({ word, start: index * seconds, end: (index + 1) * seconds }))
const textsOf = (text: string) =>
  sentenceCaptions(spoken(text), 60, rules, width).map(caption => caption.text)

// At 20 px a letter, 41 letters take 820 px, exactly 0.82 of the 1000 px of room. The padding adds
// 6, and x is 540 - 826 / 2 = 127.
test('a caption stays on one line up to its share of the safe width', () => {
  expect(captionBox(`${'a'.repeat(20)} ${'b'.repeat(20)}`, 0.5, rules, width)).toEqual({
    lines: [`${'a'.repeat(20)} ${'b'.repeat(20)}`],
    size: 40,
    line: 50,
    x: 127,
    top: 935,
    w: 826,
    h: 50,
  })
  expect(captionBox(`${'a'.repeat(20)} ${'b'.repeat(21)}`, 0.5, rules, width).lines).toHaveLength(2)
})

test('two lines are alike in length, but rather end with a clause', () => {
  const text = 'aaaaaaaa aaaaaaaa aaaaaaaa bbbbbbbb bbbbbbbb bbbbbbbb'
  expect(captionBox(text, 0.5, rules, width).lines[0]).toBe('aaaaaaaa aaaaaaaa aaaaaaaa')
  const clause = 'aaaaaaaa aaaaaaaa aaa, aaa aaaaaaa bbbbbbbb bbb'
  expect(captionBox(clause, 0.5, rules, width).lines[0]).toBe('aaaaaaaa aaaaaaaa aaa,')
})

// Breaking after "open-" would give more even lines, 33 letters and 30 instead of 27 and 35, but
// dashes are tried only when no space works.
test.each([
  [`${'a'.repeat(30)}-`, 'b'.repeat(30)],
  ['She learned to live with an', 'open-ended question and slept well.'],
])('a line breaks within a word, after its dash, only where no space would do: %s', (first, second) => {
  const text = first.endsWith('-') ? first + second : `${first} ${second}`
  expect(captionBox(text, 0.5, rules, width).lines).toEqual([first, second])
})

// 45 letters take 900 px at size 40 and 810 at 36, which is within 820. 60 letters still take 960
// at 32, the last size tried.
test('a single wide word gets smaller type, and one that never fits is refused', () => {
  expect(captionBox('a'.repeat(45), 0.5, rules, width)).toMatchObject({ size: 36, line: 45 })
  expect(() => captionBox('a'.repeat(60), 0.5, rules, width)).toThrow(/^The caption does not fit/)
})

test('a caption is kept inside the safe area', () => {
  expect(captionBox('a', 0, rules, width).top).toBe(200)
  expect(captionBox('a', 1, rules, width).top).toBe(1550)
})

// A mark standing alone is skipped as a pause. Three full stops become a space in the text, while
// the single character … stays; inside "well...maybe" they end no sentence, as they are not at the
// word's end.
test('sentences end with their marks, and pauses are no words', () => {
  expect(textsOf('“We left.” ... And then… nothing happened... really')).toEqual([
    '“We left.”',
    'And then…',
    'nothing happened',
    'really',
  ])
  expect(textsOf('well...maybe not')).toEqual(['well maybe not'])
  expect(textsOf('... …')).toEqual([])
})

test('words that were timed apart at a dash are read together', () => {
  expect(textsOf('a well- known story— really - true')).toEqual(['a well-known story—really - true'])
})

// The commas would cut after 3 or 8 words, and 8 is nearer to the middle, 6.
test('a long sentence is cut at the clause nearest its middle, else in the middle', () => {
  const long = Array.from({ length: 12 }, () => 'aaaaaaaaaaaa')
  const cutAfter = (words: readonly string[]) => textsOf(words.join(' '))[0]?.split(' ').length
  expect(cutAfter(long)).toBe(6)
  expect(cutAfter(long.with(2, 'aaa,').with(7, 'aaa,'))).toBe(8)
})

// "One." would linger until 2.2 but stops at 1.5, where "Two." starts. The last caption lasts
// until the end given, yet never ends before its own last word, hence 9 rather than 5.
test('a caption lingers after its last word, but not into the next one', () => {
  const words = [
    { word: 'One.', start: 0, end: 1 },
    { word: 'Two.', start: 1.5, end: 2 },
    { word: 'Three.', start: 8, end: 9 },
  ]
  const ends = (endSeconds: number) => sentenceCaptions(words, endSeconds, rules, width).map(({ end }) => end)
  expect(ends(20)).toEqual([1.5, 3.2, 20])
  expect(ends(5)).toEqual([1.5, 3.2, 9])
})

test('a safe area without room says what is wrong', () => {
  // One list is shared by the three calls, so it also shows that the valid area added no problem.
  const problems: string[] = []
  expect(readSafeArea(rules.safe, 'director', problems)).toEqual(rules.safe)
  readSafeArea({ ...rules.safe, bottom: undefined }, 'director', problems)
  readSafeArea({ ...rules.safe, left: 1040 }, 'measured', problems)
  expect(problems).toEqual([
    'has SAFE missing or not left, right, top and bottom numbers in director.',
    'has SAFE in measured with its left after its right or its top below its bottom.',
  ])
})
