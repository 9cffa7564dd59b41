/*
 * Checks the choice of the next structure, the search for worn subjects, the cutting of sentences
 * and the share of Posts that quote a film.
 */
import { expect, test } from 'vitest'
import { nextStructure, splitSentences, usesScreenQuote, wornSubjects } from './writer-rules.ts'

const writer = { cycle: ['a', 'b', 'open'], structures: new Map([['open', 'x']]) }

// A last script without a structure counts as the first, 'a', so 'b' follows; after 'open' the
// cycle starts again.
test.each([
  [[], 'a'],
  [[{ structure: 'a' }, {}], 'b'],
  [[{ structure: 'open' }], 'a'],
  [[{ structure: 'gone' }], 'open'],
])('after %j comes %s', (scripts, expected) => {
  expect(nextStructure(writer, scripts)).toBe(expected)
})

test('a structure that is gone is followed by the first where none is open', () => {
  expect(nextStructure({ ...writer, structures: new Map() }, [{ structure: 'gone' }])).toBe('a')
})

// 300 fails because a word must end after two digits, and 'essaying' because 'saying' must begin a
// word.
test.each([
  ['you are 30 now', ["counting the viewer's age"]],
  ['you are 300', []],
  ['Learn to  say\nno.', ['saying yes or no']],
  ['essaying yes', []],
  ['Keep showing up, roots first', ['showing up with no results yet']],
])('%j comes back to %j', (text, expected) => {
  expect(wornSubjects(text)).toEqual(expected)
})

// A lower-case 'she' after the closing quote keeps the first sentence whole.
test.each([
  ['She wrote: "Love the night." Tonight, go out.', ['She wrote: "Love the night."', 'Tonight, go out.']],
  ['“Who is it?” she asked. “Me.” “Come in!”', ['“Who is it?” she asked.', '“Me.”', '“Come in!”']],
])('%j is cut after each sentence', (text, expected) => {
  expect(splitSentences(text)).toEqual(expected)
})

test('one Post in so many quotes a film, always the same ones', () => {
  const posts = Array.from({ length: 400 }, (_, index) => `post-${index}`)
  const quoting = posts.filter(post => usesScreenQuote('a', 4, post))
  // One in 4 of 400 is about 100; the bounds leave room for an uneven hash.
  expect(quoting.length).toBeGreaterThan(60)
  expect(quoting.length).toBeLessThan(140)
  expect(posts.some(post => usesScreenQuote('passage', 4, post) || usesScreenQuote('a', 0, post))).toBe(false)
})
