/*
 * Checks how a step's files are accepted and which paths count as its output. A list from outside
 * goes through readStepFiles, which sorts it or refuses it with its problems. The paths to keep
 * come from the Recipe instead: stepOutputPaths starts from what the step writes and widens it by
 * what later steps read, stepFileRoots then drops an AI step's answer, and stepSidecarPaths adds
 * the file beside a cover picture.
 */
import { expect, test } from 'vitest'
import type { Step } from '../recipes/recipe.ts'
import {
  isWorkingFileName,
  readAsVersionVideo,
  readStepFiles,
  stepFileRoots,
  stepOutputPaths,
  stepSidecarPaths,
} from './step-files.ts'

const BAD_PATH = 'File 1 has no path in the Post folder.'

test('files are sorted by their paths as computers compare them', () => {
  const files = ['b/é', 'b/a', 'B/c'].map(path => ({ path, size: 1 }))
  // Code units decide, not a language's alphabet: "B" is 66 and "b" is 98, so B/c comes first.
  expect(readStepFiles(files)).toMatchObject({ value: [{ path: 'B/c' }, { path: 'b/a' }, { path: 'b/é' }] })
})

// Problems are gathered, not stopped at the first, so a list of 201 entries with a null in it
// gives two. Paths are compared in lower case, as some computers cannot hold a/B beside A/b. Three
// files of 400 MB each pass alone but make 1200 MB together.
test.each<[string, readonly unknown[], readonly string[]]>([
  ['outside the Post folder', [{ path: 'a/../../b', size: 1 }], [BAD_PATH]],
  ['named as a device', [{ path: 'a/nul.txt', size: 1 }], [BAD_PATH]],
  ['that ends in a blank', [{ path: 'a/b ', size: 1 }], [BAD_PATH]],
  ['that is empty', [{ path: 'a', size: 0 }], ['File 1 (a) is not from 1 byte to 500 MB.']],
  ['that is too big', [{ path: 'a', size: 524_288_001 }], ['File 1 (a) is not from 1 byte to 500 MB.']],
  [
    'listed twice',
    [
      { path: 'a/B', size: 1 },
      { path: 'A/b', size: 1 },
    ],
    ['The file A/b is listed twice.'],
  ],
  [
    'that is a folder too',
    [
      { path: 'A', size: 1 },
      { path: 'a/b/c', size: 1 },
    ],
    ['A is a file and also a folder of other files.'],
  ],
  [
    'too big together',
    ['a', 'b', 'c'].map(path => ({ path, size: 400 * 1024 * 1024 })),
    ['A step keeps at most 1024 MB.'],
  ],
  [
    'too many',
    [null, ...Array.from({ length: 200 }, (_, place) => ({ path: `a${place}`, size: 1 }))],
    ['A step keeps at most 200 files.', 'File 1 is not an object.'],
  ],
])('files %s are refused', (_, files, problems) => {
  expect(readStepFiles(files)).toEqual({ ok: false, problems })
})

// Only the boolean true asks for the video, so the text "true" is refused.
test.each<[unknown, readonly string[], object]>([
  [undefined, ['a', 'b'], { ok: true, value: false }],
  [true, ['out/video.MOV'], { ok: true, value: true }],
  [true, ['a.mp4', 'b.mp4'], { ok: false }],
  [true, [], { ok: false }],
  [
    true,
    ['a.mkv'],
    { problems: ["a.mkv is not a video file (mp4, mov, m4v), so it cannot be the Version's video."] },
  ],
  ['true', ['a.mp4'], { ok: false }],
])('asVersionVideo %o with %o', (value, paths, answer) => {
  expect(
    readAsVersionVideo(
      value,
      paths.map(path => ({ path })),
    ),
  ).toMatchObject(answer)
})

/**
 * The first folder of what the step writes serves as its id. The later step also reads other/a,
 * which lies outside that folder and so must never show up in the results.
 */
function recipe(kind: Step['kind'], writes: string, ...reads: readonly string[]) {
  const [id = ''] = writes.split('/')
  return [
    { id, kind, writes, reads: [] },
    { id: 'later', kind: 'built_in', writes: 'later/a', reads: ['other/a', ...reads] },
  ] as const
}

test.each([
  ['the folder that a later step reads', recipe('tool', 'voice/voice.mp3', 'voice'), ['voice']],
  [
    'the files that later steps read',
    recipe('tool', 'voice/voice.mp3', 'voice/voice.mp3', 'voice/words.json'),
    ['voice/voice.mp3', 'voice/words.json'],
  ],
  [
    'the pictures beside the list that a later step reads',
    recipe('built_in', 'draw/post.mp4', 'draw/pages/pictures.json'),
    ['draw/post.mp4', 'draw/pages'],
  ],
  ['what nobody reads', recipe('tool', 'voice/voice.mp3'), ['voice/voice.mp3']],
])('a step leaves %s', (_, steps, paths) => {
  // Reading the folder "voice" replaces the single file inside it, while reading pictures.json
  // counts as reading its folder, draw/pages.
  expect(stepOutputPaths(steps, 0)).toEqual(paths)
  // The Recipe has two steps, so place 2 is past its end and gives no paths.
  expect(stepOutputPaths(steps, 2)).toEqual([])
})

test('what an AI step writes is no file to keep', () => {
  // The folder "plan" holds the AI step's answer, so it is dropped whole; plan/more does not hold
  // it and stays.
  expect(stepFileRoots(recipe('ai', 'plan/answer.json', 'plan'), 0)).toEqual([])
  expect(stepFileRoots(recipe('ai', 'plan/answer.json', 'plan/more'), 0)).toEqual(['plan/more'])
})

// "cover" must start the name or follow a slash, dash, underscore or dot, which rules out
// discover.jpg. Case is ignored.
test.each([
  ['cover/cover.jpg', ['cover/cover.json']],
  ['cover/reel-Cover.JPG', ['cover/reel-Cover.json']],
  ['cover/discover.jpg', []],
  ['cover', []],
])('beside %s are kept %o', (writes, kept) => {
  expect(stepSidecarPaths(recipe('built_in', writes), 0)).toEqual(kept)
})

// The mark needs a dot before it, and one more extension may follow it.
test.each([
  ['voice.part', true],
  ['voice.tmp.mp3', true],
  ['voice.mp3', false],
  ['part', false],
])('whether %s is still being written', (name, isWorking) => {
  expect(isWorkingFileName(name)).toBe(isWorking)
})
