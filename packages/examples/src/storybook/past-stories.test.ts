/*
 * Checks which entries of an answer readPastStories keeps, and which bodies it refuses as a whole.
 */
import { expect, test } from 'vitest'
import { readPastStories } from './past-stories.ts'

// The 7 and the blank theme drop their entries, while blank optional fields only drop themselves.
// The lane keeps its spaces. Without "said" in the body, the quotes of the scripts take its place.
test('a damaged past Post does not hide the others', () => {
  const briefs = [7, { lane: ' road ', theme: 'tea', family: '', idea: 'x' }, { lane: 'road', theme: '  ' }]
  const scripts = [
    { quote: 'q', hook: 7, subject: ' ' },
    { hook: 'no quote' },
    { quote: 'r', structure: 'open' },
  ]
  expect(readPastStories({ briefs, scripts })).toEqual({
    briefs: [{ lane: ' road ', theme: 'tea', idea: 'x' }],
    scripts: [
      { quote: 'q', hook: '', script: '' },
      { quote: 'r', hook: '', script: '', structure: 'open' },
    ],
    said: ['q', 'r'],
  })
})

// Both lists must be arrays: the second body has no scripts, and in the third the briefs are an
// object.
test.each([[undefined], [{ briefs: [] }], [{ briefs: {}, scripts: [] }]])('%j is no answer', body => {
  expect(readPastStories(body)).toBe(undefined)
})
