import { expect, test } from 'vitest'
import { readClipFramingRecord, readClipFramingSettings } from './clip-recipe.ts'

const note = {
  kind: 'stacked_found',
  words: 'Stacked',
  from: { width: 1920, height: 1080, fps: 29.97 },
  camera: { x: 0, y: 0, w: 540, h: 320 },
  looked: { frames: 8, saw: 5 },
  subtitles: 0,
}

test('the note on the framing is read back, or all that is wrong with it is reported', () => {
  expect(readClipFramingRecord({ ...note, more: 1 })).toEqual({ ok: true, value: note })
  const broken = { kind: 'constructor', from: { ...note.from, width: 0 }, cover: null, looked: { frames: 0 } }
  expect(readClipFramingRecord({ ...note, ...broken })).toEqual({
    ok: false,
    problems: [
      'The framing is not stacked or fitted.',
      'The note on the framing does not say what picture it was made from.',
      "The framing's blurred part is not a box.",
      'The note on the face finding is not a count of frames.',
    ],
  })
})

test('the settings of the Framing step are held to their kinds', () => {
  const settings = { action: 'clip_framing', loudness: -14, truePeak: -1, maxMegabytes: 250 }
  expect(readClipFramingSettings(settings)).toEqual({ ok: true, value: settings })
  expect(readClipFramingSettings({ ...settings, loudness: 0, maxMegabytes: '250' })).toEqual({
    ok: false,
    problems: [
      'needs settings.loudness, a loudness in LUFS below 0.',
      'needs settings.maxMegabytes, a number of megabytes above 0.',
    ],
  })
})
