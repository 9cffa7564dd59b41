/*
 * Follows a finished video from its measured numbers to its report: the numbers are read into
 * rules, picked from a Pipeline's own Checks, and held against facts that start from one good
 * video. Cases change only what they name, and most compare the problem texts. The last two tests
 * look at places, advice and the reasons why a Check did not run.
 */
import { expect, test } from 'vitest'
import type { Step } from '../../recipes/recipe.ts'
import { GOOD_VIDEO } from '../fixtures/good-video.ts'
import {
  checkUploadedVideo,
  readUploadedRules,
  uploadedChecksReport,
  withPipelineNumbers,
} from './uploaded-checks.ts'

const measured = {
  MIN_SECONDS: 15,
  MAX_SECONDS: 60,
  MAX_MB: 100,
  LOUDNESS: -14,
  LOUDNESS_TOLERANCE: 1,
  MAX_TRUE_PEAK: -1,
}

const rules = {
  minSeconds: 15,
  maxSeconds: 60,
  maxMegabytes: 100,
  loudness: -14,
  loudnessTolerance: 1,
  maxTruePeak: -1,
}

/**
 * Slightly under the 24 frames a second that a Post needs, and still expected to pass.
 */
const video = { ...GOOD_VIDEO, fps: 23.976 }

test('the measured numbers are read, or all that is wrong with them is reported', () => {
  // FPS alone does not make a Film, so the rules come back without one.
  expect(readUploadedRules({ ...measured, FPS: 30 })).toEqual({ ok: true, value: rules })
  // A missing number and one out of range are reported together; a loudness of 0 is not below 0.
  expect(readUploadedRules({ ...measured, MAX_MB: undefined, LOUDNESS: 0 })).toEqual({
    ok: false,
    problems: [
      'has MAX_MB missing in measured, which must be a number of megabytes above 0.',
      'has LOUDNESS 0 in measured, which must be a loudness in LUFS below 0.',
    ],
  })
  // Each number is valid by itself, so the only problem is the order of the two.
  expect(readUploadedRules({ ...measured, MIN_SECONDS: 61 })).toEqual({
    ok: false,
    problems: ['has MIN_SECONDS 61 above MAX_SECONDS 60 in measured.'],
  })
})

test("an uploaded video is held to the first numbers of the Pipeline's own Checks that can be read", () => {
  const step = (id: string, settings: Step['settings']): Step => ({
    id,
    name: id,
    kind: 'check',
    settings,
    reads: [],
    writes: `${id}/a`,
  })
  // The numbers are put in by the step's id, not by its action.
  const steps = [step('clip_checks', { action: 'uploaded_checks', numbers: {} })]
  // Step a is passed over as a whole because its MAX_MB is 0, though its other numbers are good.
  // Numbers of two steps are not mixed.
  const own = { steps: [step('a', { measured: { ...measured, MAX_MB: 0 } }), step('b', { measured })] }
  expect(withPipelineNumbers(steps, own)[0]?.settings).toEqual({
    action: 'uploaded_checks',
    numbers: measured,
  })
  // These steps have no measured to read, so the very same array has to come back, not a copy.
  expect(withPipelineNumbers(steps, { steps })).toBe(steps)
})

// A video that has no sound, or a silent one, gives a single finding, with none for its loudness
// beside it.
test.each<[object, readonly string[]]>([
  [{}, []],
  [{ width: 1920, height: 1080 }, ['The video is 1920×1080, which is not upright 9:16.']],
  [{ width: 540, height: 960 }, ['The video is 540×960, narrower than the 720 pixels a Post needs.']],
  [{ fps: 60.5 }, ['The video runs at 60.5 frames a second; a Post runs at 24 to 60.']],
  [{ seconds: Number.NaN }, ["The video's length cannot be told."]],
  [{ seconds: 60.04 }, ['The video is 60.04 s long; a Post runs from 15 to 60 s.']],
  [{ loudness: undefined }, ['The video has no sound.']],
  [{ loudness: -70 }, ["The video's sound is silent."]],
  [{ bytes: 200 * 1024 * 1024 }, ['The file is 200 MB; the most is 100 MB.']],
])('a finished video with %j: %j', (facts, problems) => {
  expect(checkUploadedVideo({ ...video, ...facts }, rules).map(({ problem }) => problem)).toEqual(problems)
})

test('a video in which nothing is meant to be heard may be silent, but not without a sound track', () => {
  // Called without a number, this stands for a video with no sound track; -70 is a track on which
  // nothing can be heard.
  const problems = (loudness?: number) =>
    checkUploadedVideo({ ...video, loudness }, { ...rules, isSilent: true }).map(({ problem }) => problem)
  expect([problems(-70), problems()]).toEqual([[], ['The video has no sound.']])
})

test('a Film that Vellora drew is held to its own size', () => {
  // W is above H here, so the rules are a Film's with one exact size and rate. The facts below
  // therefore run at 30, as the 23.976 of the shared video would not do.
  const read = readUploadedRules({ ...measured, W: 1920, H: 1080, FPS: 30 })
  // Rules that could not be read make this false, which then fails the comparison with a list.
  const problems = (facts: object) =>
    read.ok && checkUploadedVideo({ ...video, fps: 30, ...facts }, read.value).map(({ problem }) => problem)
  expect(problems({ width: 1920, height: 1080 })).toEqual([])
  expect(problems({})).toEqual(['The video is 1080×1920, not 1920×1080.'])
})

test('black stretches are reported by their places, and a wrong loudness by what the platforms want', () => {
  const black = Array.from({ length: 8 }, (_, start) => ({ start, end: start + 0.125 }))
  // The findings on loudness are added after those on the picture, so the black one comes first.
  const [dark, loud] = checkUploadedVideo({ ...video, black, loudness: -20 }, rules)
  // Of the eight stretches six are written out and two are counted; 0.125 is rounded to 0.13.
  expect(dark?.where).toMatch(/^0–0\.13 s, 1–1\.13 s, .* and 2 more$/)
  expect(loud?.fix).toBe('Mix the sound to the loudness the platforms want.')
})

test("only an uploaded video's captions are told to be the person's own", () => {
  // An id other than that of the uploaded video's step gets the reasons meant for a video that was
  // made here.
  const captions = (step: string) =>
    uploadedChecksReport([], step).notRun?.find(({ check }) => check === 3)?.why
  expect(captions('clip_checks')).toContain('are yours')
  expect(captions('tk_checks')).toContain('come from the plan')
})
