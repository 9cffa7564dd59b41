import { expect, test } from 'vitest'
import { sameLesson, usedQuote } from './story-memory.ts'

test.each([
  ['Saying I love you first.', 'saying I love you, first!', true],
  ['You’re enough', "you're enough", true],
  ['youre enough', "you're enough", false],
  ['?!', '...', false],
])('the quote %j was used as %j: %s', (quote, past, isUsed) => {
  expect(usedQuote(quote, ['another', past])).toBe(isUsed ? past : undefined)
})

test.each([
  ['The friend who stayed', 'the friends who stayed', true],
  ['glass bus news', 'glas bu new', false],
  ['keep one small promise today', 'keep one small promise', true],
  ['keep one small promise', 'keep one small', false],
  ['what you are', 'what you are', false],
])('%j teaches the same as %j: %s', (subject, past, isSame) => {
  expect(sameLesson(subject, ['to be', past])).toBe(isSame ? past : undefined)
})

test('of two past lessons that match, the older one is told', () => {
  expect(sameLesson('Friends stay', ['a friend stays', 'friends stay'])).toBe('a friend stays')
})
