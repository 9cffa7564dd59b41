import { expect, test } from 'vitest'
import { parseStoryVideoRender, storyVideoTimes } from './story-video.ts'

const picture = {
  inputs: { quote: 'story/story.json' },
  width: 1080,
  height: 1920,
  safe: { x: 120, y: 250, width: 840, height: 1300 },
  quote: { maxSize: 118, minSize: 54, lineHeight: 1.18 },
  author: { ratio: 0.42, minSize: 38 },
  looks: { ink: { background: '#14213d', text: '#f5efe6', accent: '#fca311' } },
}

const linesOf = (count: number) => new Array(count).fill({ text: 'a', size: 100, x: 540, y: 0, width: 50 })

test('the settings are those of a quote picture and a length', () => {
  const parsed = (changes: object) =>
    parseStoryVideoRender({
      settings: { action: 'story_video', seconds: 600, ...picture, ...changes },
      reads: ['story/story.json'],
    })
  expect(parsed({})).toEqual({ ok: true, value: { ...picture, seconds: 600 } })
  expect(parsed({ action: 'quote_picture', seconds: 600.01, fps: 30 })).toEqual({
    ok: false,
    problems: [
      'needs settings.action "story_video" to make the video Story (it has "quote_picture").',
      'needs seconds, how long the video runs: a number above 0 and up to 600 (a Story must run 3 to 60 s, which the Checks hold it to).',
      'has the setting "fps", which the quote picture does not have (only inputs, width, height, safe, quote, author, looks).',
    ],
  })
})

test.each([
  [
    'a quote and its author',
    8,
    3,
    1,
    { starts: [0.4, 1.1, 1.8, 2.5], fade: 0.5, end: 8, rule: 2.5, settled: 3.1 },
  ],
  ['a single line', 8, 1, 0, { starts: [0.4], fade: 0.5, end: 8, rule: 0.4, settled: 1 }],
  ['a short video', 3, 3, 1, { starts: [0.38, 0.75, 1.13, 1.5], fade: 0.5, end: 3, rule: 1.5, settled: 2.1 }],
])('%s comes up line by line', (_, seconds, lines, author, times) => {
  expect(storyVideoTimes({ lines: linesOf(lines), author: linesOf(author) }, seconds)).toEqual(times)
})
