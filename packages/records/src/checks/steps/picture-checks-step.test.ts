import { expect, test } from 'vitest'
import { parsePictureChecksStep } from './picture-checks-step.ts'

const measured = { RATIO: '9:16', MAX_MB: 8, MIN_TEXT: 36, EDGE: 60 }
const video = { FPS: 30, MIN_SECONDS: 5, MAX_SECONDS: 15, VIDEO_MAX_MB: 60 }
const look = { picture: { P1: 'Nothing is cut off.' }, words: { W1: 'It reads well.' }, order: {} }
const settings = {
  action: 'picture_checks',
  measured,
  inputs: { pictures: 'picture/pictures.json', words: 'story/story.json' },
  owners: { pictures: 'picture', words: 'story' },
  look,
}
const reads = ['picture/pictures.json', 'story/story.json']
const read = (changes: object = {}, prompt: unknown = 'Look at {files}. Answer as {{}}.') =>
  parsePictureChecksStep({ settings: { ...settings, ...changes }, reads, prompt }, ['story', 'picture'])

test('the numbers, the points and the steps to run again are read', () => {
  expect(read({ measured: { ...measured, ...video } })).toMatchObject({
    ok: true,
    value: {
      rules: { ratio: '9:16', maxMegabytes: 8, minText: 36, edge: 60, video: { fps: 30, maxMegabytes: 60 } },
      fixIn: { plates: 'picture', script: 'story' },
      look: { order: new Map() },
    },
  })
})

test.each<[string, object, string]>([
  ['another action', { action: 'checks' }, 'needs settings.action "picture_checks"'],
  ['an unknown setting', { size: 1 }, 'has the setting "size"'],
  [
    'a number as text',
    { measured: { ...measured, EDGE: '60' } },
    'has EDGE "60" in measured, which must be a whole number of pixels, 0 or more.',
  ],
  [
    'three of the four numbers of a video',
    { measured: { ...measured, ...video, FPS: undefined } },
    'has FPS missing in measured, which must be a whole number of frames a second above 0 (a video Story has all of FPS, MIN_SECONDS, MAX_SECONDS, VIDEO_MAX_MB).',
  ],
  [
    'a video that is no Story',
    { measured: { ...measured, ...video, RATIO: '4:5' } },
    'only a Story, 9:16, has a video.',
  ],
  ['another input', { inputs: { ...settings.inputs, video: 'a' } }, 'has the input "video"'],
  [
    'an owner that comes later',
    { owners: { pictures: 'picture', words: 'upload' } },
    'has owners.words "upload", which is not an earlier step.',
  ],
  ['no points of the order', { look: { ...look, order: undefined } }, 'needs look.order in its settings'],
  [
    'a long id',
    { look: { ...look, order: { 'a-long-point': 'x' } } },
    'has look.order point "a-long-point", which is not a short id',
  ],
  ['a point twice', { look: { ...look, order: { P1: 'x' } } }, 'has the point P1 twice in look.'],
])('%s in the settings is refused', (_, changes, problem) => {
  expect(read(changes)).toEqual({ ok: false, problems: [expect.stringContaining(problem)] })
})

test.each([
  ['{files', 'belongs to no place'],
  ['{files} and {photos}', 'names {photos}, which the Checks for pictures do not fill in'],
  [' ', 'needs a prompt'],
])('the prompt "%s" is refused', (prompt, problem) => {
  expect(read({}, prompt)).toEqual({ ok: false, problems: [expect.stringContaining(problem)] })
})
