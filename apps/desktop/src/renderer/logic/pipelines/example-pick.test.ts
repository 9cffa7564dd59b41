import { expect, test } from 'vitest'
import { exampleForFormat } from './example-pick.ts'

test.each([
  ['film', '', {}, { sure: true, example: 'launch_film' }],
  ['reel', 'Bedtime stories', { videos: 4 }, { sure: true, example: 'storybook', fits: 'goal' }],
  ['reel', '', { audio: 1, lyrics: 1 }, { sure: true, example: 'lyric_motion', fits: 'files' }],
  ['reel', '', { videos: 4 }, { sure: false, examples: ['talking', 'footage_line'] }],
  ['picture', 'Bread', {}, { sure: false, examples: ['quote_picture', 'swipe_pictures'] }],
] as const)('a %s for "%s" with the files %j', (format, goal, files, pick) => {
  expect(
    exampleForFormat(format, goal, { audio: 0, pictures: 0, videos: 0, lyrics: 0, ...files }),
  ).toMatchObject(pick)
})
