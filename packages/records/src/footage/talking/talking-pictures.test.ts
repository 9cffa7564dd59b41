import { expect, test } from 'vitest'
import { placeTalkingPictures, restingPlace, talkingPictureMotion } from './talking-picture-places.ts'
import { madePicturePrompt, madePicturesToOrder } from './talking-pictures.ts'

test.each([
  [' The\u200b  red\nkite ', 'A single red kite, as'],
  ['theatre', 'A single theatre, as'],
  ['\u0000\u200b', 'A single object, as'],
  [`${'a'.repeat(59)}🪁`, `A single ${'a'.repeat(59)}, as`],
])('the picture of %j is asked for as "%s"', (what, start) => {
  expect(madePicturePrompt(what).startsWith(start)).toBe(true)
})

test.each([
  [{ approved: 10, cap: 80 }, ['a', 'b', 'd'], ['c']],
  [{ approved: 10, cap: 8 }, ['d'], ['a', 'b', 'c']],
  [{ cap: 80 }, ['d'], ['a', 'b', 'c']],
])('with %j credits, 7 of them spent, %j are ordered', (credits, order, icons) => {
  const pictures = { names: ['a', 'b', 'c', 'd'], paidFor: new Set(['d']), price: 1.5, spent: 7 }
  expect(madePicturesToOrder({ ...pictures, ...credits })).toEqual({ order, icons })
})

test.each([
  ['no face', undefined, { x: 590, y: 580, size: 360 }],
  ['a face on the right', { x: 600, y: 400, width: 300, height: 400 }, { x: 130, y: 420, size: 360 }],
  ['a near face', { x: 240, y: 500, width: 600, height: 800 }, { x: 620, y: 160, size: 330 }],
  ['a face that fills the frame', { x: 0, y: 0, width: 1080, height: 1600 }, undefined],
])('the pictures rest clear of %s', (_, face, place) => {
  expect(restingPlace(face)).toEqual(place)
})

test('pictures show one after the other, until the Post ends', () => {
  const words = [2, 5, 8].map((start, n) => ({ n, word: 'a', start, end: start + 1 }))
  const topic = (word: number) => ({ word, icon: 'fire', what: 'Fire' })
  const placed = placeTalkingPictures(
    [topic(2), topic(0), topic(1), topic(9)],
    { words, seconds: 9.5 },
    'fly',
  )
  expect(placed.map(({ word, start, end, move }) => [word, start, end, move])).toEqual([
    [0, 2, 4.7, 'float_in'],
    [1, 5, 7.7, 'float_in'],
    [2, 8, 9.5, 'float_in'],
  ])
})

test.each([
  ['float_in', '130', '500+70*(1-(1-pow(1-clip((t-2)/0.45,0,1),3)))', '0'],
  ['slide_in', '130+-260*(1-(1-pow(1-clip((t-2)/0.45,0,1),3)))', '500', '0'],
  ['turn_slowly', '130', '500', '0.14*(2*clip((t-2)/2.7,0,1)-1)'],
] as const)('the movement %s', (move, x, y, angle) => {
  const picture = { word: 0, icon: 'fire', what: 'Fire', start: 2, end: 4.7, x: 130, y: 500, size: 360 }
  expect(talkingPictureMotion({ ...picture, move })).toEqual({ x, y, angle })
})
