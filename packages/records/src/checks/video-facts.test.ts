/*
 * Starts from facts that lie on the limits, so that they pass unchanged and a small step beyond
 * gives a finding. The checks of the video and of its loudness are tried apart, and then together
 * on an unreadable video and on stored texts. The last test gives lines of FFmpeg output to the
 * two readers of black and frozen stretches.
 */
import { expect, test } from 'vitest'
import { spokenIn } from '../core/words.ts'
import { readBlackFrames, readFrozenFrames } from './black-and-freeze.ts'
import { GOOD_VIDEO } from './fixtures/good-video.ts'
import { checkLoudness, checkVideoFacts, type VideoFacts } from './video-facts.ts'
import { checkSentenceWords } from './words/check-words.ts'

const MEGABYTE = 1024 * 1024
/**
 * One object serves both checks, so it holds the limits of the picture and file beside those of
 * the sound.
 */
const rules = {
  width: 1080,
  height: 1920,
  fps: 30,
  minSeconds: 20,
  maxSeconds: 60,
  maxMegabytes: 100,
  maxStill: 2,
  maxFrozenShare: 0.5,
  loudness: -14,
  loudnessTolerance: 1,
  maxTruePeak: -1,
}
/** Good, but at the limit of every rule. */
const sound: VideoFacts = {
  ...GOOD_VIDEO,
  fps: 29.97,
  seconds: 20,
  bytes: 100 * MEGABYTE,
  loudness: -15,
  truePeak: -1,
  frozen: [{ start: 3, end: 5 }],
}

// The two frozen stretches last 2 s and 9 s. Only the second is above 2 s and is reported with its
// place, but both count for the share: 11 of 20 s is 55%.
test.each<[Partial<typeof sound>, string[]]>([
  [{}, []],
  [{ width: 1920, height: 1080 }, ['director: The video is 1920×1080, not 1080×1920.']],
  [{ fps: 29.4 }, ['director: The video runs at 29.4 frames a second, not 30.']],
  [{ seconds: 60.004 }, ['narration: The video is 60.004 s long; a Post runs from 20 to 60 s.']],
  [{ seconds: Number.NaN }, ["director: The video's length cannot be told."]],
  [{ loudness: undefined }, ['director: The video has no sound.']],
  [{ loudness: -Infinity }, ["director: The video's sound is silent."]],
  [{ black: [{ start: 1.25, end: 1.5 }] }, ['director: The picture goes black. (1.25–1.5 s)']],
  [
    {
      frozen: [
        { start: 0, end: 2 },
        { start: 5, end: 14 },
      ],
    },
    [
      'director: The picture stands still for 9 s; the most is 2 s. (5–14 s)',
      'director: 55% of the video stands still; the most is 50%.',
    ],
  ],
  [{ bytes: 100.04 * MEGABYTE }, ['director: The file is 100.04 MB; the most is 100 MB.']],
])('a finished video with %j is held to its rules', (changes, expected) => {
  // No kind of video is passed, so the default one applies: a wrong length goes to the narration,
  // while an unknown length goes to the director.
  const findings = checkVideoFacts({ ...sound, ...changes }, rules)
  expect(
    findings.map(({ owner, problem, where }) => `${owner}: ${problem}${where ? ` (${where})` : ''}`),
  ).toEqual(expected)
})

// A loudness of -15 is just within 1 of -14, and a peak of -1 is still allowed, so the unchanged
// sound passes. A silent sound gives one finding, even with a peak of 3.
test.each<[Partial<typeof sound>, string[]]>([
  [{}, []],
  [
    { loudness: -15.1, truePeak: -0.5 },
    [
      'The sound is -15.1 LUFS; it should be -14 LUFS, 1 either way.',
      'The sound peaks at -0.5 dB; it must stay under -1 dB.',
    ],
  ],
  [{ loudness: -70, truePeak: 3 }, ['The sound is silent; it should be -14 LUFS, 1 either way.']],
  [
    { loudness: undefined },
    ['The video has no sound, so it has no loudness; it should be -14 LUFS, 1 either way.'],
  ],
])('a sound with %j is held to its loudness', (changes, expected) => {
  expect(checkLoudness({ ...sound, ...changes }, rules).map(({ problem }) => problem)).toEqual(expected)
})

test('a video that cannot be read is one finding of each Check', () => {
  // Facts of this form have no numbers, so each check has to answer before it compares anything.
  const facts: VideoFacts = { readable: false, reason: 'it has no picture.' }
  expect(
    [...checkVideoFacts(facts, rules), ...checkLoudness(facts, rules)].map(({ problem }) => problem),
  ).toEqual([
    'The video cannot be read: it has no picture.',
    'The loudness cannot be measured: the video cannot be read.',
  ])
})

test('a problem that was stored without its Hebrew is known again by its numbers', () => {
  // Breaks eight rules at once, to get a text for each: size, rate, length, file size, the longest
  // still stretch, the still share, loudness and peak.
  const bad: VideoFacts = {
    ...sound,
    width: 7,
    fps: 1,
    seconds: 0.5,
    bytes: 1e9,
    loudness: -30.25,
    truePeak: 2,
    frozen: [{ start: 0, end: 5 }],
  }
  const problems = [...checkVideoFacts(bad, rules), ...checkLoudness(bad, rules)].map(
    ({ problem }) => problem,
  )
  // The count comes first, because the loop below would also pass over a shorter or empty list.
  expect(problems).toHaveLength(8)
  for (const problem of problems) {
    expect(spokenIn('he', () => checkSentenceWords(problem))).toBe(problem)
  }
})

test('FFmpeg tells where the picture is black and where it stands still', () => {
  // Holds the awkward cases: an end with no start before it, a freeze that never ends, and a start
  // that is not a number.
  const output = `frame:1
lavfi.black_end=0.5
lavfi.black_start=1
lavfi.black_end=1.2
lavfi.freezedetect.freeze_start=9.5
lavfi.black_start=x2`
  // The end at 0.5 is dropped because nothing had started, and "x2" opens no stretch, so one pair
  // is left.
  expect(readBlackFrames(output, 12.5)).toEqual([{ start: 1, end: 1.2 }])
  // A freeze still open when the output stops runs to the end of the video, here 12.5 s.
  expect(readFrozenFrames(output, 12.5)).toEqual([{ start: 9.5, end: 12.5 }])
  // With an unknown length the open freeze ends where it starts, so NaN does not get into the
  // stretch.
  expect(readFrozenFrames(output, Number.NaN)).toEqual([{ start: 9.5, end: 9.5 }])
})
