/*
 * Covers the lyric and promo Checks side by side, since both rest on the shared motion rules. The
 * tests go from recognising a step, through reading its settings, to the problems in its report.
 * One set of facts and one set of Pipeline rules serve both kinds, which shows where the same
 * video is judged differently.
 */
import { expect, test } from 'vitest'
import { GOOD_VIDEO } from '../fixtures/good-video.ts'
import {
  isLyricChecks,
  LYRIC_CHECKS,
  LYRIC_CHECKS_SETTINGS,
  lyricChecksReport,
  parseLyricChecks,
  unlistedNotes,
} from './lyric-checks.ts'
import {
  isMotionPromoChecks,
  MOTION_PROMO_CHECKS,
  MOTION_PROMO_CHECKS_SETTINGS,
  motionPromoChecksReport,
  parseMotionPromoChecks,
} from './motion-promo-checks.ts'

const lyricReads = ['render/final.mp4', 'plan/plan.json', 'timings/lyrics.json']
const promoReads = ['render/final.mp4', 'plan/scenes.json', 'timings/words.json']

// Without an action, the files read decide the kind. The third row has the right files, but its
// empty rules object counts as a setting, so neither kind claims it. The fourth has no reads and
// is known by its action alone.
test.each([
  [{}, lyricReads, [true, false]],
  [{}, promoReads, [false, true]],
  [{ rules: {} }, lyricReads, [false, false]],
  [{ action: 'lyric_checks' }, [], [true, false]],
])('a Check step with %j that reads %j is known for what it is', (settings, reads, expected) => {
  expect([isLyricChecks({ settings, reads }), isMotionPromoChecks({ settings, reads })]).toEqual(expected)
})

test('settings read as they were written, and what is wrong with them is reported', () => {
  expect(parseLyricChecks({ settings: LYRIC_CHECKS_SETTINGS, reads: lyricReads })).toEqual({
    ok: true,
    value: LYRIC_CHECKS,
  })
  // Four faults at once: no reads are passed, so neither input can be among them, the owners are
  // empty, and fps is text instead of a number.
  const rules = { ...LYRIC_CHECKS.rules, fps: '30' }
  expect(parseLyricChecks({ settings: { ...LYRIC_CHECKS_SETTINGS, rules, owners: {} } })).toEqual({
    ok: false,
    problems: [
      'needs inputs.video, one of the paths it reads.',
      'needs inputs.plan, one of the paths it reads.',
      expect.stringContaining('needs owners.words and owners.render'),
      'needs rules.fps, a number.',
    ],
  })
})

// The accepted script path is not among the promo reads, so the path is judged by its form: a
// relative path passes, while one that climbs out of its folder, an absolute one, one with a drive
// letter and a blank one do not.
test.each([
  ['script/script.json', true],
  ['../other/script.json', false],
  ['/etc/passwd', false],
  ['C:/secret.json', false],
  [' ', false],
])('a promo script at "%s" is read: %s', (script, ok) => {
  const settings = { ...MOTION_PROMO_CHECKS_SETTINGS, inputs: { video: 'render/final.mp4', script } }
  expect(parseMotionPromoChecks({ settings, reads: promoReads }).ok).toBe(ok)
})

/**
 * Too short for either kind, black for its first second, and still for 1.6 s and 1.5 s. Neither
 * still is over 2 s, so only their total of 3.1 s can count against the video.
 */
const facts = {
  ...GOOD_VIDEO,
  seconds: 4.8,
  black: [{ start: 0, end: 1 }],
  frozen: [
    { start: 0, end: 1.6 },
    { start: 2, end: 3.5 },
  ],
}
const pipelineRules = { wordsToAvoid: ['cheap'], quoteMemory: 0 }
const line = {
  n: 1,
  text: 'Cheap love',
  motion: 'rise',
  zone: 'middle',
  emphasis: [],
  start: 0,
  end: 5,
  words: [
    { word: 'Cheap', start: 0, end: 1 },
    { word: 'love', start: 1, end: 5 },
  ],
}
/**
 * The clip covers 20 to 35 s of the song. The notes on unlisted singing are compared with these
 * two times.
 */
const plan = {
  title: 'Love',
  caption: 'Love.',
  hashtags: [],
  accent: 'gold',
  from: 1,
  to: 1,
  start: 20,
  end: 35,
  seconds: 15,
  lines: [line],
}

// The stills fill about 65% of the 4.8 s, yet no problem is expected for them, nor for the black
// opening. The avoided word is found although the line writes it with a capital.
test('a short lyric video that stands still for most of its time fails only for its length and its words', () => {
  const { checks, notRun } = lyricChecksReport({ facts, checks: LYRIC_CHECKS, plan, pipelineRules })
  expect(checks.flatMap(({ problems }) => problems)).toMatchObject([
    {
      step: 'plan',
      problem: 'The video is 4.8 s long; a Post runs from 5 to 60 s.',
      fix: 'Take a part of the song that runs 5 to 60 s.',
    },
    { step: 'plan', problem: 'The Post uses a word the Pipeline avoids: "cheap" (in the quote).' },
  ])
  expect(notRun?.map(({ check }) => check)).toEqual([1, 5])
})

// At 5 s the same stills make 3.1 / 5, or 62%, which is over the promo's limit of 50%.
test('a promo may not stand still for most of its time', () => {
  const script = { narration: 'Buy it.', hashtags: [7] }
  const report = (words: unknown) =>
    motionPromoChecksReport({
      facts: { ...facts, seconds: 5 },
      checks: MOTION_PROMO_CHECKS,
      script: words,
      pipelineRules,
    }).checks.flatMap(({ problems }) => problems.map(({ step, problem }) => `${step}: ${problem}`))
  expect(report(script)).toEqual([
    'script: The video is 5 s long; a Post runs from 8 to 60 s.',
    'render: 62% of the video stands still; the most is 50%.',
  ])
  // Only the last problem is compared, because those of the video come before those of the words.
  expect(report(undefined).at(-1)).toBe('script: The script has no narration as text.')
})

// Of the three, "la la" ends before the clip starts at 20 s. "oh my" begins 2 s before it and is
// shown at 0:00, and "hey" at 33.9 s is 13.9 s in, shown as 0:13.
test('singing that the lyrics lack is reported when it is heard in the clip', () => {
  const lyrics = {
    seconds: 120,
    heard: 1,
    lines: [{ n: 1, text: 'Cheap', words: [{ word: 'Cheap', start: 20, end: 25, heard: true }] }],
    unlisted: [
      { words: 'la la', start: 10, end: 14 },
      { words: 'oh my', start: 18, end: 21 },
      { words: 'hey', start: 33.9, end: 34 },
    ],
  }
  expect(unlistedNotes(plan, lyrics).map(({ problem }) => problem)).toEqual([
    'You sing "oh my" at 0:00 that your lyrics don\'t have',
    'You sing "hey" at 0:13 that your lyrics don\'t have',
  ])
  expect(unlistedNotes(plan, undefined)).toEqual([])
})
