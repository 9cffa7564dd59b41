/*
 * Exercises the kinetic Checks from both ends: the report built from measured video facts and a
 * beat sheet, and the reading of a step's settings. One helper starts from good facts set to 10 s
 * and lets a test override some facts, the sheet or the credit. A second flattens the problems of
 * the resulting Checks, so a test can make one change and expect just the problem it causes.
 */
import { expect, test } from 'vitest'
import { GOOD_VIDEO } from '../fixtures/good-video.ts'
import {
  type KineticChecks,
  kineticChecksReport,
  kineticPostText,
  parseKineticChecks,
} from './kinetic-checks.ts'

const checks: KineticChecks = {
  inputs: { video: 'render/final.mp4', sheet: 'beats/sheet.json' },
  owners: { words: 'beats', render: 'render' },
  rules: {
    width: 1080,
    height: 1920,
    fps: 30,
    minSeconds: 8,
    maxSeconds: 60,
    maxMegabytes: 300,
    loudness: -14,
    loudnessTolerance: 1,
    maxTruePeak: -1,
  },
}
/**
 * The 7 and the empty string among the hashtags are there to be dropped, and the missing caption
 * is there to read as an empty one.
 */
const sheet = {
  line: 'Begin again.',
  title: 'Begin',
  hashtags: ['hope', 7, ''],
  captions: { x: { caption: 'Begin.' } },
}

/**
 * The 10 s length sits inside the 8 to 60 s of the rules, so a report without changes has no
 * length problem of its own.
 */
const report = (changes: object = {}, words: unknown = sheet, credit?: string) =>
  kineticChecksReport({ ...GOOD_VIDEO, seconds: 10, ...changes }, checks, words, {
    wordsToAvoid: [],
    quoteMemory: 5,
    ...(credit && { credit }),
  })
const problemsOf = (...asked: Parameters<typeof report>) =>
  report(...asked).checks.flatMap(({ problems }) => problems)

test('a sound Reel passes three Checks, and the others say why they were not run', () => {
  const { passed, checks: outcomes, notRun } = report()
  expect([passed, outcomes.map(({ check }) => check), notRun?.map(({ check }) => check)]).toEqual([
    true,
    [2, 3, 4],
    [1, 5],
  ])
})

// The limits in the advice come from the rules above: 7.2 s falls under 8 and 65 s goes over 60,
// and each case has its own fix.
test.each([
  [7.2, 'Write the line with more beats, or hold the payoff longer, so the Reel runs 8 to 60 s.'],
  [65, 'Write the line with fewer beats, so the Reel runs 8 to 60 s.'],
])('a Reel of %f s goes back to its words', (seconds, fix) => {
  expect(problemsOf({ seconds })).toMatchObject([{ step: 'beats', fix }])
})

// One still of 2.5 s is too long by itself. Five stills of 1.2 s are each short, but together they
// fill 6 s of the 10, so they fail on their share of the video instead.
test.each([
  ['a long still', [{ start: 1, end: 3.5 }]],
  ['many stills', [0, 2, 4, 6, 8].map(start => ({ start, end: start + 1.2 }))],
])('%s goes back to the render', (_, frozen) => {
  expect(problemsOf({ frozen })).toMatchObject([{ step: 'render' }])
})

test('the words are held to the rules as far as they read', () => {
  expect(kineticPostText(sheet)).toMatchObject({
    value: { quote: 'Begin again.', caption: '', hashtags: ['hope'], platforms: [{ caption: 'Begin.' }] },
  })
  // A platform whose entry is bare text, not an object with a caption, is left out without making
  // the sheet unreadable.
  expect(kineticPostText({ ...sheet, captions: { x: 'Begin.' } })).toMatchObject({ value: { platforms: [] } })
  expect(problemsOf({}, { ...sheet, title: '' })).toEqual([
    { step: 'beats', problem: 'The beat sheet has no line or title.', fix: 'Write the beat sheet again.' },
  ])
  expect(problemsOf({}, sheet, '@ada')).toMatchObject([
    { step: 'beats', problem: expect.stringContaining("a platform's caption") },
  ])
})

const reads = ['beats/sheet.json', 'music/beats.json', 'music/music.wav', 'render/final.mp4']

const measured = {
  W: 1080,
  H: 1920,
  FPS: 30,
  MIN_SECONDS: 8,
  MAX_SECONDS: 60,
  MAX_MB: 300,
  LOUDNESS: -14,
  LOUDNESS_TOLERANCE: 1,
  MAX_TRUE_PEAK: -1,
}

test('the Checks take the numbers that the video is held to', () => {
  const settings = {
    action: 'kinetic_checks',
    inputs: { video: 'render/final.mp4', sheet: 'beats/sheet.json' },
    owners: { words: 'beats', render: 'render' },
    measured,
  }
  expect(parseKineticChecks({ settings, reads })).toMatchObject({
    ok: true,
    value: { rules: { width: 1080, height: 1920, fps: 30, minSeconds: 8, maxTruePeak: -1 } },
  })
  // The problems are compared in order. MAX_MB comes before FPS, though FPS stands first in
  // measured, because the parser reads the shared upload rules before it reads the whole numbers.
  const wrong = {
    ...settings,
    inputs: undefined,
    owners: { words: 'beats' },
    measured: { ...measured, FPS: 29.97, MAX_MB: 0 },
  }
  expect(parseKineticChecks({ settings: wrong, reads })).toEqual({
    ok: false,
    problems: [
      'needs the video among its inputs, as one of the paths it reads.',
      'needs the sheet among its inputs, as one of the paths it reads.',
      'needs owners.words and owners.render: the steps a problem with the words and with the drawing sends the Post back to.',
      'has MAX_MB 0 in measured, which must be a number of megabytes above 0.',
      'has FPS 29.97 in measured, which must be a whole number above 0.',
    ],
  })
})
