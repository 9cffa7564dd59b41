/*
 * Tests when each sentence starts in a heard voice, both where the words match the script and
 * where they do not.
 */
import { expect, test } from 'vitest'
import { isPause, readWords, sentenceStarts } from './sentence-starts.ts'

const heard = (text: string) => {
  // The word at index 4 starts at 4.5, so an expected start shows directly which word was picked.
  const words = text.split(' ').map((word, index) => ({ word, start: index + 0.5, end: index + 1 }))
  return { words, seconds: words.length }
}

// In the third case, eight heard words are shared among four counted ones, the pause included: two
// each, so the starts fall on words 0, 4 and 6.
test.each([
  [
    'the first word of each',
    'Life is not perfect Nobody is',
    ['Life is not perfect.', '…', 'Nobody is.'],
    [0, 4.5, 4.5],
  ],
  ['a dash cuts a word', 'He stayed up late Then slept', ['He stayed-up late.', 'Then slept.'], [0, 4.5]],
  ['another voice is shared out', 'a b c d e f g h', ['One two.', '...', 'Three.'], [0, 4.5, 6.5]],
  ['no start lies after the last word', 'a', ['x y z', 'One.', 'Two.'], [0, 0.5, 0.5]],
])('%s', (_, words, sentences, expected) => {
  expect(sentenceStarts(sentences, heard(words))).toEqual(expected)
})

test('timings that say nothing stop the step', () => {
  expect(() => readWords([])).toThrow(new Error('reads word timings with no words in them.'))
  expect(() => readWords({})).toThrow(
    new Error('reads word timings that cannot be used: The word timings are not a list of words.'),
  )
})

test.each([
  [' . … ', true],
  ['...no', false],
])('%j is a pause: %s', (sentence, expected) => {
  expect(isPause(sentence)).toBe(expected)
})
