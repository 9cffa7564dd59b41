import { expect, test } from 'vitest'
import { clipFacts, clipLine, clockLength, readClipInfo, transcriptLines } from './uploaded-clip-info.ts'
import { fitKind } from './uploaded-fit.ts'
import { isUploadableVideo, uploadedStepIdsTaken, uploadedStepIdsTakenWords } from './uploaded-video.ts'

const info = {
  name: 'film.mov',
  seconds: 61,
  bytes: 3_000_000,
  width: 1080,
  height: 1920,
  hasSound: true,
  coverSeconds: 30.5,
}

test.each([
  ['film.MOV', true],
  ['.mp4', false],
  ['film.mp4.exe', false],
  ['mp4', false],
])('%s can be handed in: %s', (name, can) => {
  expect(isUploadableVideo(name)).toBe(can)
})

test.each([
  [720, 1280, undefined],
  [1920, 1080, 'wide'],
  [1080, 1080, 'square'],
  [1080, 1350, 'tall'],
  [1000, 2000, 'taller'],
])('a picture of %i × %i is fitted from %s', (width, height, kind) => {
  expect(fitKind(width, height)).toBe(kind)
})

test.each([
  [-3, '0:00'],
  [59.5, '1:00'],
  [3725, '1:02:05'],
])('%d seconds are %s', (seconds, clock) => {
  expect(clockLength(seconds)).toBe(clock)
})

test('a Recipe that uses the ids of the steps for a video is told so', () => {
  const steps = ['script', 'clip_text', 'clip'].map(id => ({
    id,
    name: id,
    kind: 'ai' as const,
    settings: {},
    reads: [],
    writes: `${id}/a`,
  }))
  const taken = uploadedStepIdsTaken({ steps })
  expect(uploadedStepIdsTakenWords(taken)).toMatch(
    /already has steps named "clip_text" and "clip", .* Rename those steps in/,
  )
})

test('the note on a video is read back, or all that is wrong with it is reported', () => {
  const fitted = { ...info, fitted: 'wide', soundConverted: true }
  expect([readClipInfo(info), readClipInfo({ ...fitted, more: 1 })]).toEqual([
    { ok: true, value: info },
    { ok: true, value: fitted },
  ])
  const broken = { name: '', width: 0, coverSeconds: -1, fitted: 'upright', soundConverted: false }
  expect(readClipInfo({ ...info, ...broken })).toEqual({
    ok: false,
    problems: [
      'The video has no name.',
      "The video's picture size is not a width and a height.",
      'The moment of the first cover is not a number of seconds.',
      'The note on the video says it was fitted from a shape that is not wide, square, tall or taller than 9:16.',
      'The note on the video says its sound was converted, but not with a yes.',
    ],
  })
})

test('a video is shown by its facts', () => {
  expect(clipLine(info, '3 MB')).toBe('\u2068film.mov\u2069 · 1:01 · 1080×1920 · 3 MB')
  const facts = clipFacts({ ...info, fitted: 'taller', hasSound: false }, '3 MB')
  expect(facts).toEqual([
    { label: 'File', value: 'film.mov' },
    { label: 'Length', value: '1:01' },
    { label: 'Picture', value: '1080 × 1920, upright', note: expect.stringContaining('taller than 9:16') },
    { label: 'Size', value: '3 MB' },
    { label: 'Sound', value: 'None' },
  ])
})

test('a transcript has a new line after a silence and before a line grows too long', () => {
  const word = (text: string, start: number) => ({ word: text, start, end: start + 0.5 })
  const words = [
    word(' a', 61.9),
    word('b ', 62.5),
    word(' ', 62.6),
    word('c', 63.8),
    word('d'.repeat(138), 64.4),
    word('e', 65),
  ]
  expect(transcriptLines(words, true)).toEqual(['[1:01] a b', `[1:03] c ${'d'.repeat(138)}`, '[1:05] e'])
  expect(transcriptLines(words, false)[0]).toBe('a b')
})
