/*
 * Tests that a pictures' upload accepts the paths it reads, and that mistakes in its settings and
 * inputs come back together.
 */
import { expect, test } from 'vitest'
import {
  EXAMPLE_PICTURE_UPLOAD_INPUTS,
  parseUploadPicturesStep,
  uploadPicturesReads,
} from './upload-pictures-step.ts'

/**
 * The story names no reel, so its reads are three paths and not four.
 */
const inputs = EXAMPLE_PICTURE_UPLOAD_INPUTS.story
const reads = uploadPicturesReads(inputs)

test('an upload of pictures takes the paths that it reads', () => {
  expect(reads).toEqual(['picture/pictures.json', 'story/story.json', 'checks/report.json'])
  // The report is taken out of the inputs but stays among the reads. The step still passes: the
  // report is optional, and a file that is read need not be an input.
  const { report, ...needed } = inputs
  expect(parseUploadPicturesStep({ settings: { action: 'upload_pictures', inputs: needed }, reads })).toEqual(
    {
      ok: true,
      value: { inputs: needed },
    },
  )
})

// "a.json" is a path but not one of the reads, so it gets another sentence than the absent
// pictures. A report of null is a problem, although a report left out is not.
test('everything that is wrong with the inputs is reported at once', () => {
  const settings = {
    action: 'upload_pictures',
    inputs: { words: 'a.json', report: null, cover: 'a' },
    size: 1,
  }
  expect(parseUploadPicturesStep({ settings, reads })).toEqual({
    ok: false,
    problems: [
      'has the setting "size", which the pictures\' upload does not have (only inputs).',
      'needs the pictures among its inputs, as one of the paths it reads.',
      'has words "a.json" in its inputs, but does not read it.',
      'needs the report among its inputs, as one of the paths it reads.',
      'has the input "cover", which the pictures\' upload does not have (only pictures, words, report, reel).',
    ],
  })
})
