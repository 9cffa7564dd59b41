import { expect, test } from 'vitest'
import { picturesForExample } from './example-formats.ts'

test.each([
  ['quote_picture', { from: 2, to: 4 }, { from: 1, to: 1 }],
  ['swipe_pictures', undefined, { from: 6, to: 6 }],
  ['swipe_pictures', { from: 1, to: 2 }, { from: 3, to: 3 }],
  ['swipe_pictures', { from: 4, to: 8 }, { from: 4, to: 8 }],
  ['story', { from: 2, to: 3 }, { from: 2, to: 3 }],
  ['story', undefined, { from: 1, to: 1 }],
] as const)('a Post of %s, asked for %j, has %j pictures', (example, asked, expected) => {
  expect(picturesForExample(example, asked)).toEqual(expected)
})
