/*
 * Feeds whole and broken step settings to parseStorybookRender and compares the full result,
 * either the typed settings or the exact list of problems. Because the lists are compared in
 * order, these tests also fix the order in which the parser reads its fields.
 */
import { expect, test } from 'vitest'
import { parseStorybookRender } from './storybook-render.ts'

const inputs = {
  layout: 'layout/layout.json',
  timings: 'timings/words.json',
  voice: 'voice/voice.mp3',
  plates: 'plates',
}
/**
 * The veil runs from 0 to 1, the outermost values that the parser accepts for its start and its
 * full strength.
 */
const director = {
  W: 1080,
  H: 1920,
  SAFE: { left: 140, right: 880, top: 340, bottom: 1380 },
  CAP_SIZE: 44,
  CAP_LINE: 58,
  CAP_TRACK: 0,
  HERO_MIN: 0.15,
  OTHER_MIN: 0.85,
  CHILD_MIN: 0.6,
  AWAY_MIN: 0.07,
  FIG_MIN: 0.11,
  VEIL_FROM: 0,
  VEIL_FULL: 1,
  GROUND_SIT: { sit: 'sit_ground' },
  TURNS: { back: 270 },
}
const measured = { FPS: 30, LOUDNESS: -14, MAX_TRUE_PEAK: -1, MAX_MB: 100 }
const settings = { action: 'storybook_render', inputs, director, measured, cover: 'director/cover.json' }

/**
 * Changes replace whole top-level settings, so a test that alters one director number must spread
 * the rest back in. The reads stay the four shared paths, which is why a music path added to the
 * inputs counts as unread.
 */
const problemsOf = (changes: object) => {
  const read = parseStorybookRender({ settings: { ...settings, ...changes }, reads: Object.values(inputs) })
  return read.ok ? [] : read.problems
}

// The cover is a path here and not a record, so the value has no coverFeather.
test("the Example's numbers are read", () => {
  expect(parseStorybookRender({ settings, reads: Object.values(inputs) })).toEqual({
    ok: true,
    value: {
      captionStyle: 'sky',
      inputs,
      width: 1080,
      height: 1920,
      fps: 30,
      safe: director.SAFE,
      caption: { size: 44, line: 58, tracking: 0 },
      heights: { hero: 0.15, other: 0.85, child: 0.6 },
      fit: { groundSit: director.GROUND_SIT, turns: director.TURNS, awayMin: 0.07, figMin: 0.11 },
      veil: { from: 0, full: 1 },
      loudness: -14,
      maxTruePeak: -1,
      maxMegabytes: 100,
    },
  })
})

// No complaint about captionStyle is expected, as it falls back to sky.
test('a step without settings is told what it needs', () => {
  expect(parseStorybookRender({})).toEqual({
    ok: false,
    problems: [
      'needs inputs in its settings: which of its reads is the layout, timings, voice, music, plates.',
      "needs director in its settings: the Example's director/settings.json.",
      "needs measured in its settings: the Example's publisher/measured-checks.json.",
    ],
  })
})

// SAFE comes last although it belongs to director, since it is read after the measured numbers.
// Two bad poses in GROUND_SIT give one problem, because the map is judged as a whole.
test('everything that is wrong with the settings is reported at once', () => {
  expect(
    problemsOf({
      captionStyle: 'bold',
      inputs: { ...inputs, music: 'music.mp3', script: 5 },
      director: {
        ...director,
        W: 1080.5,
        CAP_SIZE: 0,
        VEIL_FROM: 0.5,
        VEIL_FULL: 0.5,
        GROUND_SIT: { sit: 1, lie: 2 },
        SAFE: {},
      },
      measured: { ...measured, FPS: undefined },
      cover: { FEATHER: -1 },
    }),
  ).toEqual([
    'has captionStyle "bold", which is not one of sky, word_cloud.',
    'has music "music.mp3" in its inputs, but does not read it.',
    'needs the script among its inputs, when it has one, as one of the paths it reads.',
    'has W 1080.5 in director, which must be a whole number of pixels above 0.',
    'has CAP_SIZE 0 in director, which must be a size in pixels above 0.',
    'has VEIL_FULL 0.5 in director, which must be a share of the word area above VEIL_FROM, up to 1.',
    'has GROUND_SIT missing or not a pose for each pose in director.',
    'has FEATHER -1 in director/cover.json, which must be a number of pixels above 0.',
    'has FPS missing in measured, which must be a whole number of frames a second above 0.',
    'has SAFE missing or not left, right, top and bottom numbers in director.',
  ])
})
