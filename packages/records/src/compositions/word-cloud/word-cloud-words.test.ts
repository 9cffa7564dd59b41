import { expect, test } from 'vitest'
import { cleanCloudWord, findQuote, guessKeys, pagesOf, stripLetters } from './word-cloud-words.ts'

test.each([
  ['i', 'I'],
  ['I’M,', "I'm"],
  ['Don’t!', "don't"],
  ['It', 'it'],
  ['well-known', 'well-known'],
  ['18:00,', '18:00'],
  ['e\u0301te\u0301', 'été'],
  ['שָׁלוֹם.', 'שָׁלוֹם'.normalize('NFC')],
  ['—', ''],
])('%s is drawn as "%s"', (word, drawn) => {
  expect(cleanCloudWord(word)).toBe(drawn)
})

test('a quote is found where it is last said word for word', () => {
  const words = 'To be free, is to be — to be free!'.split(' ').map(word => ({ word, start: 0, end: 0 }))
  expect(findQuote(words, '“to be free”')).toEqual([7, 8, 9])
  expect(findQuote(words, 'is to be to')).toEqual([])
  expect(findQuote(words)).toEqual([])
})

test('the longest words of a shot are its key words, two in a long one', () => {
  const rules = { stopwords: new Set(['they', 'would']) }
  expect([...guessKeys(['they', 'would', 'see', 'lake', 'moon'], rules)]).toEqual(['lake'])
  const long = ['forest', 'the', 'forest', 'quiet', ...Array.from({ length: 8 }, () => 'so')]
  expect([...guessKeys(long, rules)]).toEqual(['forest'])
})

test.each([
  [[], 3, [10, 10, 10]],
  [[8, 19], 3, [8, 11, 11]],
  [[1], 5, [6, 6, 6, 6, 6]],
])('thirty words with clauses that end at %j make %i pages of %j', (clauseEnds, count, lengths) => {
  const spoken = Array.from({ length: 30 }, (_, index) => (clauseEnds.includes(index + 1) ? 'a,”' : 'a'))
  expect(pagesOf([...spoken.keys()], spoken, count).map(page => page.length)).toEqual(lengths)
})

test('fewer words than pages make a page each', () => {
  expect(pagesOf([4, 7], ['a'], 5)).toEqual([[4], [7]])
  expect(pagesOf([], [], 2)).toEqual([])
})

test('letters are taken off both ends of a text', () => {
  expect(stripLetters('“”a“b”', '“”')).toBe('a“b')
  expect(stripLetters('““', '“”')).toBe('')
})
