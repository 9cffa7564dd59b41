import { expect, test } from 'vitest'
import type { MadePicture } from '../../compositions/pictures/made-pictures.ts'
import { spokenIn } from '../../core/words.ts'
import type { Finding } from '../checks.ts'
import { pictureLookPoints } from '../picture-look.ts'
import { checkSentenceWords } from '../words/check-words.ts'
import {
  checkPictureFacts,
  checkPictureSources,
  checkPictureText,
  pictureText,
} from './picture-and-story-checks.ts'

const MEGABYTE = 1024 * 1024
const rules = { ratio: '4:5', maxMegabytes: 8, minText: 36, edge: 60 } as const
const safe = { x: 60, y: 60, width: 960, height: 1230 }
const line = { x: 100, y: 100, width: 920, height: 36 }
const picture: MadePicture = {
  file: 'one.jpg',
  width: 1080,
  height: 1350,
  bytes: 9,
  ratio: '4:5',
  text: [line],
}
const jpeg = { width: 1080, height: 1350 }
const told = (findings: readonly Finding[]) =>
  findings.map(({ owner, problem, where }) => `${owner}: ${problem}${where ? ` (${where})` : ''}`)

test('pictures that are missing or were changed are reported, and a Story without its video', () => {
  const pictures = new Array(9).fill(picture)
  const files = [
    { there: true, bytes: 9 },
    { there: true, bytes: 7 },
  ] as const
  expect(told(checkPictureSources({ pictures, video: { file: 'story.mp4', bytes: 5 } }, files))).toEqual([
    "director: 7 pictures are not in the pictures' folder. (picture 3 (one.jpg), picture 4 (one.jpg), picture 5 (one.jpg), picture 6 (one.jpg), picture 7 (one.jpg), picture 8 (one.jpg) and 1 more)",
    'director: 1 picture is not the file that was made. (picture 2 (one.jpg) is 7 bytes, not the 9 it was made as)',
    "director: The video is not in the Story's folder. (story.mp4)",
  ])
})

test('the shape, the size and the kind of each picture are held to the rules', () => {
  const files = [
    { there: true, bytes: 8 * MEGABYTE, jpeg },
    { there: true, bytes: 8.04 * MEGABYTE, jpeg: null },
    { there: true, bytes: 1, jpeg: { width: 2160, height: 2700 } },
    { there: true, bytes: 1, jpeg: { width: 1080, height: 1920 } },
    { there: false },
  ] as const
  const findings = checkPictureFacts(files, rules)
  expect(told(findings)).toEqual([
    'director: 1 picture is not a JPEG. (picture 2)',
    'director: 1 picture is not 4:5. (picture 4 is 1080×1920)',
    'director: 1 picture is not 1080×1350 pixels. (picture 3 is 2160×2700)',
    'director: 1 picture is over 8 MB, the most the platforms take. (picture 2 is 8.04 MB)',
  ])
})

test('words outside the safe area or too small to read are told line by line', () => {
  const text = [line, { ...line, width: 921 }, { ...line, height: 35 }]
  const findings = checkPictureText({ pictures: [{ ...picture, text }], safe }, rules)
  expect(told(findings)).toEqual([
    'director: 1 line of words is outside the safe area (x 60 to 1020, y 60 to 1290). (picture 1, line 2 (x 100 to 1021, y 100 to 136))',
    'script: 1 line of words is set smaller than 36 pixels, too small to read on a phone. (picture 1, line 3 is 35 pixels)',
  ])
  for (const { problem } of findings) {
    expect(spokenIn('he', () => checkSentenceWords(problem))).toBe(problem)
  }
  expect(told(checkPictureText({ pictures: [], safe: { ...safe, x: 59 } }, rules))).toEqual([
    expect.stringContaining('comes closer than 60 pixels to an edge'),
  ])
})

test('what the pictures say is held to the rules with the captions of every platform', () => {
  const pictures = [{ says: ' Begin. ' }, { says: ' ' }, {}, { says: 'Again.' }]
  const words = { title: 'T', caption: 'C', hashtags: [], description: '' }
  const captions = { x: { caption: 'X', hashtags: [] } }
  expect(pictureText({ pictures }, { ...words, captions })).toMatchObject({
    quote: 'Begin. Again.',
    platforms: [{ platform: 'x', caption: 'X' }],
  })
})

test('only several pictures are judged by their order', () => {
  const look = { picture: new Map(), words: new Map([['W1', 'x']]), order: new Map([['O1', 'y']]) }
  expect([...pictureLookPoints(look, 1).script.keys()]).toEqual(['W1'])
  expect([...pictureLookPoints(look, 2).script.keys()]).toEqual(['W1', 'O1'])
})
