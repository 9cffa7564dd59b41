import { expect, test } from 'vitest'
import { parseKineticMusic, parseKineticRender } from './kinetic-steps.ts'

const reads = ['beats/sheet.json', 'music/beats.json', 'music/music.wav', 'render/final.mp4']
const dark = { background: '#111014', ink: '#f5f1ea', shade: '#ff4d2e' }
const light = { background: '#FF4D2E', ink: '#111014', shade: '#7a1a08' }
const render = {
  action: 'kinetic_render',
  inputs: { sheet: 'beats/sheet.json', beats: 'music/beats.json', music: 'music/music.wav' },
  video: { width: 1080, height: 1920, fps: 30 },
  safe: { left: 140, right: 880, top: 340, bottom: 1380 },
  type: { max: 72, min: 72 },
  min_word_seconds: 0.75,
  end_seconds: 1.2,
  loudness: -14,
  max_true_peak: -1,
  palettes: { ember: { base: dark, alt: light } },
}

test('the settings of a render are read', () => {
  const { inputs, video, safe, type, palettes } = render
  expect(parseKineticRender({ settings: render, reads })).toEqual({
    ok: true,
    value: {
      inputs,
      ...video,
      safe,
      type,
      minWordSeconds: 0.75,
      endSeconds: 1.2,
      loudness: -14,
      maxTruePeak: -1,
      palettes,
    },
  })
})

test('everything that is wrong with a render is reported at once', () => {
  const faint = { ...light, ink: '#ffffff' }
  const settings = {
    ...render,
    speed: 2,
    inputs: { sheet: '', beats: 'music/beats.json' },
    video: { width: 1080, height: 0, fps: 29.97 },
    safe: { ...render.safe, right: 140 },
    type: { max: 60, min: 72 },
    end_seconds: 0,
    loudness: '-14',
    palettes: { ember: { base: { ...dark, ink: 'white' }, alt: faint }, mint: { base: dark } },
  }
  expect(parseKineticRender({ settings, reads })).toEqual({
    ok: false,
    problems: [
      'has the setting "speed", which the Kinetic render does not have (only inputs, video, safe, type, min_word_seconds, end_seconds, loudness, max_true_peak, palettes).',
      'has sheet "" in its inputs, but does not read it.',
      'needs the music among its inputs, as one of the paths it reads.',
      'needs video.height as a whole number above 0.',
      'needs video.fps as a whole number above 0.',
      'has a safe area with no room in it.',
      'needs type.max and type.min as whole numbers above 0, the smaller no bigger than the larger.',
      'needs end_seconds as a number of seconds above 0.',
      'needs loudness as a number of LUFS.',
      'has palette "ember" whose base side has ink missing or not a colour like #16131d.',
      'has palette "ember" whose alt letters have a contrast of 3.3:1, under the 4.5:1 they must have.',
      'has palette "mint" whose alt side has background, ink, shade missing or not a colour like #16131d.',
    ],
  })
})

test.each([
  [10, 80, []],
  [180, 160, []],
  [
    180.01,
    79,
    [
      'needs seconds, how long a bed it makes, from 10 to 180.',
      "needs bpm, the tempo of Vellora's own beat, from 80 to 160.",
    ],
  ],
])('a music bed of %f s at %f beats a minute', (seconds, bpm, problems) => {
  const settings = { action: 'kinetic_music', inputs: { sheet: 'beats/sheet.json' }, seconds, bpm }
  expect(parseKineticMusic({ settings, reads })).toEqual(
    problems.length > 0
      ? { ok: false, problems }
      : { ok: true, value: { sheet: 'beats/sheet.json', seconds, bpm } },
  )
})
