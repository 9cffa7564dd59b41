import { expect, test } from 'vitest'
import {
  centreCrop,
  movedPictures,
  musicNotes,
  pictureEditRules,
  pictureStrip,
  picturesLayout,
} from './post-pictures.ts'

test.each([
  ['x', 1, { kind: 'single', shown: 1, more: 0, note: null }],
  ['x', 3, { kind: 'grid', shown: 3, more: 0, note: null }],
  ['x', 6, { kind: 'grid', shown: 4, more: 0, note: 'X shows the first 4 pictures.' }],
  ['facebook', 6, { kind: 'grid', shown: 4, more: 2 }],
  ['instagram', 6, { kind: 'swipe', shown: 6 }],
] as const)('%s lays out %i pictures its own way', (platform, count, layout) => {
  expect(picturesLayout(platform, count)).toMatchObject(layout)
})

test.each([
  [0, 3, '0f 1f 2f'],
  [0, 12, '0f 1f 2f 3f 4f 5m 6s'],
  [6, 12, '3s 4m 5f 6f 7f 8m 9s'],
  [99, 12, '5s 6m 7f 8f 9f 10f 11f'],
])('at place %i of %i the strip shrinks toward the hidden pictures', (selected, count, strip) => {
  expect(
    pictureStrip(selected, count)
      .map(({ index, size }) => `${index}${size[0]}`)
      .join(' '),
  ).toBe(strip)
})

test.each([
  [3, 3, 3, [false, false, true], /so none can be added or taken out\.$/],
  [1, 5, 5, [false, true, true], /^5 pictures, in this order\. .* That is the most\.$/],
  [1, 5, 1, [true, false, false], /^1 picture\. .* That is the fewest\.$/],
])('a Pipeline of %i to %i pictures limits the edits of %i', (min, max, count, allowed, words) => {
  const { canAdd, canTakeOut, canMove, note } = pictureEditRules({ min, max }, count)
  expect([canAdd, canTakeOut, canMove]).toEqual(allowed)
  expect(note).toMatch(words)
})

test.each([
  [0, 2, [8, 9, 7]],
  [2, 1, [7, 9, 8]],
  [0, -1, undefined],
  [2, 3, undefined],
  [1, 1, undefined],
])('a picture moved from place %i to %i', (from, to, order) => {
  expect(movedPictures([7, 8, 9], from, to)).toEqual(order)
})

test('a wide picture is cropped to its middle', () => {
  expect(centreCrop({ width: 2000, height: 1000 }, { width: 4, height: 5 })).toEqual({
    x: 600,
    y: 0,
    width: 800,
    height: 1000,
  })
})

test('each platform that takes pictures has one music note', () => {
  expect(musicNotes(['instagram', 'youtube', 'instagram', 'fax', 'x']).map(({ way }) => way)).toEqual([
    'picture_reel',
    'silent',
  ])
})
