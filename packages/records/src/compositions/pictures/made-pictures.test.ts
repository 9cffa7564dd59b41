/*
 * Checks parseMadePictures at both ends: a good manifest comes back without its unknown fields,
 * and a bad one yields its whole list of problems rather than the first.
 */
import { expect, test } from 'vitest'
import { parseMadePictures } from './made-pictures.ts'

/**
 * A box may start at a negative or fractional place; just its width and height must be whole and
 * positive.
 */
const box = { x: -4.5, y: 190, width: 840, height: 970 }
const picture = {
  file: 'picture-1.jpg',
  width: 1080,
  height: 1350,
  bytes: 90_000,
  ratio: '4:5',
  text: [box],
  says: 'Run.',
}
const cover = { ...picture, file: 'cover.jpg', text: [] }

test('reads the pictures and a Story’s video, and nothing else', () => {
  const made = { pictures: [picture, cover], safe: box, video: { file: 'story.mp4', bytes: 5 } }
  const file = { ...made, pictures: [{ ...picture, path: '/tmp' }, cover], step: 'draw' }
  expect(parseMadePictures(file)).toEqual({ ok: true, value: made })
})

test('says everything that is wrong', () => {
  const pictures = [
    picture,
    { ...picture, text: [{ ...box, width: 2.5 }], says: null },
    { file: '../a.jpg', ratio: '1:1' },
    ...new Array(18).fill('a').map((_, index) => ({ ...picture, file: `${index}.jpg` })),
  ]
  // The count comes first, then the pictures in order, then the safe box and the video. Picture 3
  // lacks both width and height, yet "has no pixels." stands once. The 18 filler pictures have
  // names of their own, so they add nothing but the count of 21.
  expect(parseMadePictures({ pictures, video: { file: 'story.MP4', bytes: 5 } })).toEqual({
    ok: false,
    problems: [
      'The manifest lists 21 pictures; a Post has 1 to 20.',
      'Picture 2 of the manifest repeats the file picture-1.jpg.',
      'Picture 2 of the manifest has text boxes that are not boxes.',
      'Picture 2 of the manifest has words that are not text.',
      'Picture 3 of the manifest has a file that is not a plain .jpg name.',
      'Picture 3 of the manifest has no pixels.',
      'Picture 3 of the manifest has no bytes.',
      'Picture 3 of the manifest is neither 4:5 nor 9:16.',
      'Picture 3 of the manifest has text boxes that are not boxes.',
      'The manifest has no safe box.',
      "The manifest's video is not { file, bytes } with a plain .mp4 name.",
    ],
  })
})
