/*
 * Keeps one valid set of settings and lays small changes over it, so that each case shows only
 * what its changes do to the list of problems. The first test parses without the ids of earlier
 * steps; the others go through checksStepProblems, which also decides whether the step is one of
 * these Checks at all.
 */
import { expect, test } from 'vitest'
import { checksStepProblems, parseChecksStep } from './storybook-checks-step.ts'

/**
 * MAX_FREEZE and MAX_FROZEN_SHARE are absent because they are optional: the unchanged settings
 * must give no problems.
 */
const measured = {
  W: 1080,
  H: 1920,
  FPS: 30,
  MIN_SECONDS: 20,
  MAX_SECONDS: 60,
  MAX_MB: 100,
  HOLD_MIN: 0,
  HOLD_MAX: 1,
  MIN_SHOT: 1.2,
  MIN_AVERAGE_SHOT: 2,
  LOUDNESS: -14,
  LOUDNESS_TOLERANCE: 1,
  MAX_TRUE_PEAK: -1,
  SAFE: { left: 60, right: 960, top: 220, bottom: 1500 },
}
const inputs = {
  video: 'render/final.mp4',
  layout: 'layout/layout.json',
  timings: 'timings/words.json',
  plates: 'plates/plates',
  captions: 'render/captions.json',
  script: 'script/script.json',
  visual: 'visual/script.json',
}
/**
 * Each value has to be one of earlierIds below, which is why "upload" is turned down later.
 */
const owners = { narration: 'script', script: 'visual', director: 'render', layout: 'layout' }
const settings = {
  measured,
  inputs,
  owners,
  transcribe: { model: 'small.en' },
  picture_checks: { P1: 'No letters.' },
  script_checks: { S1: 'One story.' },
  narration_checks: [],
  contact_sheets: { TILE: [270, 480], SHOTS_PER_SHEET: 4, STRIP: [135, 240], STRIP_COLS: 8 },
}
/**
 * The reads are taken from the inputs, so a case that changes only an input's path makes it one
 * the step does not read.
 */
const step = { kind: 'check', prompt: 'Look.', reads: Object.values(inputs) }
const earlierIds = ['script', 'visual', 'layout', 'render']

test('a finding goes back to the step that made what is wrong', () => {
  const read = parseChecksStep({ ...step, settings })
  // The settings name no owner for plates or timings; both come from the folders of their input
  // paths.
  expect(read).toMatchObject({
    ok: true,
    value: {
      fixIn: { ...owners, plates: 'plates', timings: 'timings' },
      rules: { holdMax: 1, safe: measured.SAFE },
    },
  })
})

// A share of 1 is still allowed and 1.1 is not. The text "1080" is not turned into a number.
// Problems are expected in the order in which the settings are read, all from one pass.
test.each<[object, readonly string[]]>([
  [{}, []],
  [{ measured: { ...measured, MAX_FREEZE: 2, MAX_FROZEN_SHARE: 1 } }, []],
  [
    { measured: { ...measured, W: '1080', MIN_SECONDS: 61, MAX_FROZEN_SHARE: 1.1 } },
    [
      'has W "1080" in measured, which must be a whole number of pixels above 0.',
      'has MIN_SECONDS 61 above MAX_SECONDS 60 in measured.',
      'has MAX_FROZEN_SHARE 1.1 in measured, which must be a share above 0 and at most 1.',
    ],
  ],
  [
    { inputs: { ...inputs, video: 7, script: 'story.json' }, owners: { ...owners, layout: 'upload' } },
    [
      'needs the video among its inputs, as one of the paths it reads.',
      'has script "story.json" in its inputs, but does not read it.',
      'has owners.layout "upload", which is not an earlier step.',
    ],
  ],
  [
    { transcribe: undefined, caption_tolerance: 5 },
    [expect.stringContaining('needs transcribe'), expect.stringContaining('has caption_tolerance')],
  ],
])('the settings with %j have these problems', (changes, problems) => {
  expect(checksStepProblems({ ...step, settings: { ...settings, ...changes } }, earlierIds)).toEqual(problems)
})

// A caption_tolerance does not mark a step as one of these, and another action rules it out even
// with measured present. A lone inputs is enough to hold the step to everything.
test.each([
  [{ caption_tolerance: {} }, true],
  [{ action: 'picture_checks', measured: 1 }, true],
  [{ inputs: 1 }, false],
  [{ action: 'storybook_checks', inputs: 1 }, false],
])('a Check step with only %j is held to nothing: %s', (only, isLeft) => {
  expect(checksStepProblems({ ...step, settings: only }, earlierIds).length === 0).toBe(isLeft)
})
