/*
 * Checks how sizes map to ratios, and that link paths and storage keys are read strictly, part by
 * part.
 */
import { expect, test } from 'vitest'
import { pictureKeyOfLinkPath, pictureRatioOf, readPictureKey } from './post-pictures.ts'

// Ratios are compared by multiplying, without rounding: 800 × 5 equals 1000 × 4.
test.each([
  [1080, 1350, '4:5'],
  [800, 1000, '4:5'],
  [1080, 1920, '9:16'],
  [1080, 1080, undefined],
])('%i by %i pixels are %s', (width, height, ratio) => {
  expect(pictureRatioOf(width, height)).toBe(ratio)
})

test('a signed link leads to the picture it names', () => {
  const key = pictureKeyOfLinkPath('/p/p_42/3/2.jpg')
  expect(key).toBe('posts/p_42/3/pictures/2.jpg')
  expect(readPictureKey(key ?? '')).toEqual({ postId: 'p_42', version: 3, number: 2 })
})

// Numbers have no leading zero and at most three digits, so each picture has one spelling of its
// path.
test.each([
  '/p/p_42/03/2.jpg',
  '/p/p_42/3/2.JPG',
  '/p/p_42/3/1000.jpg',
  '/p/p_42/3/2.jpg/',
  '/p/p_42/3/2.jpg\n',
  '/p/../3/2.jpg',
  '/p//3/2.jpg',
  '/q/p_42/3/2.jpg',
])('%j leads to no picture', path => {
  expect(pictureKeyOfLinkPath(path)).toBe(undefined)
})

// A version has at most six digits, and nothing may follow the file.
test.each([
  'posts/p_42/1000000/pictures/2.jpg',
  'posts/p_42/3/covers/2.jpg',
  'posts/p_42/3/pictures/2.jpg/a',
])('%s is no key of a picture', key => {
  expect(readPictureKey(key)).toBe(undefined)
})
