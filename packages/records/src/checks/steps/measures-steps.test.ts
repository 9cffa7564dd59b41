/*
 * Checks the exact problems, in order, that sound and picture measuring steps report, and the
 * defaults a picture step gets.
 */
import { expect, test } from 'vitest'
import { parsePictureMeasuresStep, parseSoundMeasuresStep } from './measures-steps.ts'

test('the steps say what their settings lack', () => {
  expect(parseSoundMeasuresStep({ reads: [] })).toEqual({
    ok: false,
    problems: [
      'needs settings.sound, "voice" or "music": the sound it measures.',
      'reads the one sound it measures, and reads 0.',
    ],
  })
  // Neither maxStill nor start is given, so they become 2 and 0.
  const reads = ['shots/cut.mp4', 'song/beats.json']
  expect(parsePictureMeasuresStep({ settings: { cuts: 'bar' }, reads })).toEqual({
    ok: true,
    value: { rules: { maxStill: 2 }, cuts: { on: 'bar', start: 0 } },
  })
  // The null is reported, not replaced by the default, because a destructuring default applies
  // only to undefined.
  expect(
    parsePictureMeasuresStep({ settings: { cuts: 1, start: -1, maxStill: null }, reads: ['a'] }),
  ).toEqual({
    ok: false,
    problems: [
      'has settings.maxStill that is not a number of seconds.',
      'has settings.cuts that is not "beat" or "bar".',
      'has settings.start that is not a number of seconds.',
      'reads the video it measures and then its Beat grid, and reads 1.',
    ],
  })
})
