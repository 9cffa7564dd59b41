/*
 * Tests the reading of the promo render's settings and palettes. A valid set of settings is the
 * baseline, and `problemsOf` lays changes over it and returns the messages, or an empty list when
 * the settings are accepted. Messages are compared word for word and in order, so rewording one or
 * moving a check in the parser means updating the lists here.
 */
import { expect, test } from 'vitest'
import { parseMotionPromoRender, parsePalettes } from './motion-promo-render.ts'

const dusk = { background: '#16131d', ink: '#f5f1e8', accent: '#ff6b57', onAccent: '#16131d' }
const inputs = {
  brief: 'brief/brief.json',
  timings: 'v/words.json',
  plan: 'plan/scenes.json',
  voice: 'v/voice.wav',
}
const settings = {
  action: 'motion_promo_render',
  inputs,
  video: { width: 1080, height: 1920, fps: 30 },
  safe: { left: 120, right: 960, top: 220, bottom: 1500 },
  loudness: -14,
  max_true_peak: -1,
  palettes: { dusk },
}
/**
 * Lists exactly the paths named in `inputs`, so an input added by a test without a matching read
 * is reported.
 */
const reads = Object.values(inputs)

/**
 * Changes replace whole top-level settings, which is why tests spread `inputs` or `safe` again
 * when they alter one field of them.
 */
const problemsOf = (changes: object) => {
  const read = parseMotionPromoRender({ settings: { ...settings, ...changes }, reads })
  return read.ok ? [] : read.problems
}

test('settings are read, with or without music', () => {
  expect(parseMotionPromoRender({ settings, reads })).toEqual({
    ok: true,
    value: {
      inputs,
      width: 1080,
      height: 1920,
      fps: 30,
      safe: settings.safe,
      loudness: -14,
      maxTruePeak: -1,
      palettes: { dusk },
    },
  })
  // Music is optional, but once named it must be among the paths the step reads.
  expect(problemsOf({ inputs: { ...inputs, music: 'm.wav' } })).toEqual([
    'has music "m.wav" in its inputs, but does not read it.',
  ])
})

// The broken video brings no second complaint about `safe` lying outside the frame, as there is no
// valid width or height to compare with.
test('everything that is wrong with the settings is reported at once', () => {
  expect(
    problemsOf({
      action: 'render',
      speed: 2,
      inputs: { ...inputs, brief: 5, cover: 'a' },
      video: { width: 1080.5 },
      safe: { ...settings.safe, left: -1 },
      loudness: '-14',
      max_true_peak: Number.NaN,
      palettes: {},
    }),
  ).toEqual([
    'needs settings.action "motion_promo_render" to draw the promo (it has "render").',
    'has the setting "speed", which the promo render does not have (only inputs, video, safe, loudness, max_true_peak, palettes, place).',
    'needs the brief among its inputs, as one of the paths it reads.',
    'has the input "cover", which the promo render does not have (only brief, timings, plan, voice, music).',
    'needs video in its settings: width, height and fps, each a whole number above 0.',
    'has safe with its left after its right or its top below its bottom.',
    'needs loudness in its settings, the loudness in LUFS the sound is brought to.',
    'needs max_true_peak in its settings, the true peak in dB the sound must stay under.',
    'needs palettes: at least one name with its colours.',
  ])
  // One pixel past the height of 1920 is enough; an edge exactly on the frame's border is allowed.
  expect(problemsOf({ safe: { ...settings.safe, bottom: 1921 } })).toEqual(['has safe outside the frame.'])
})

// "dim" gets a message for each pair that is too faint, while its white on the accent passes. In
// "bare" the short form #fff is refused as a background, and its valid ink is left out of the
// message.
test('the colours of a palette have to stand out from each other', () => {
  const read = parsePalettes({
    dim: { ...dusk, ink: '#5f5c66', accent: '#4a3030', onAccent: '#ffffff' },
    bare: { background: '#fff', ink: '#111111' },
    odd: 'red',
  })
  expect(read).toEqual({
    ok: false,
    problems: [
      'has palette "dim" whose ink has a contrast of 2.8:1 on its background, under the 4.5:1 it must have.',
      'has palette "dim" whose accent has a contrast of 1.5:1 on its background, under the 3:1 it must have.',
      'has palette "bare" with background, accent, onAccent missing or not a colour like #16131d.',
      'has palette "odd" that is not an object of colours.',
    ],
  })
})
