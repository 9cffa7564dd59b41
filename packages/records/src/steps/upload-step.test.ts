/*
 * Tests how an upload step is read, that its mistakes come back together, and how the video of a
 * Recipe is found among its steps.
 */
import { expect, test } from 'vitest'
import { EXAMPLE_UPLOAD_INPUTS, parseUploadStep, uploadReads, versionVideoPath } from './upload-step.ts'

/**
 * The storybook has plates but neither film nor kept, which makes five reads.
 */
const inputs = EXAMPLE_UPLOAD_INPUTS.storybook
const reads = uploadReads(inputs)

test('an upload takes the paths that it reads, and the agent picks the cover', () => {
  expect(reads).toEqual([
    'checks/report.json',
    'render/final.mp4',
    'render/cover.jpg',
    'script/script.json',
    'plates',
  ])
  // A cover of null counts as left out, so the agent picks it. This setting says who picks the
  // cover; the cover among the inputs is its path.
  expect(parseUploadStep({ settings: { action: 'upload', inputs, cover: null }, reads })).toEqual({
    ok: true,
    value: { inputs, cover: 'agent' },
  })
})

test('everything that is wrong with an upload is reported at once', () => {
  // Each input fails in its own way: the video is not among the reads, the words are no text, the
  // cover is absent and kept is null. "constructor" must be reported as unknown although objects
  // inherit that name.
  const settings = {
    action: 'upload',
    quality: 1,
    inputs: { report: 'checks/report.json', video: 'other.mp4', words: 7, kept: null, constructor: 'a' },
    cover: 'frame',
  }
  expect(parseUploadStep({ settings, reads })).toEqual({
    ok: false,
    problems: [
      'has the setting "quality", which the upload does not have (only inputs, cover).',
      'has video "other.mp4" in its inputs, but does not read it.',
      'needs the cover among its inputs, as one of the paths it reads.',
      'needs the words among its inputs, as one of the paths it reads.',
      'needs the kept among its inputs, as one of the paths it reads.',
      'has the input "constructor", which the upload does not have (only report, video, cover, words, plates, film, kept).',
      'has cover "frame", which must be one of "agent" and "given".',
    ],
  })
})

// A step that does not parse as an upload is passed over, so the first step alone gives no video
// and the second one supplies it.
test('the video of a Recipe is that of its first upload', () => {
  const step = { id: 'a', name: 'A', kind: 'built_in', settings: {}, reads, writes: 'a/a.json' } as const
  expect(versionVideoPath([step])).toBe(undefined)
  expect(versionVideoPath([step, { ...step, settings: { action: 'upload', inputs } }])).toBe(
    'render/final.mp4',
  )
})
