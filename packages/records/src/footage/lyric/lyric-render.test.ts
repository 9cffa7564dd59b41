import { expect, test } from 'vitest'
import { lyricMotionStepProblems, parseLyricRender } from './lyric-render.ts'

const inputs = { plan: 'plan/plan.json', song: 'sources/song.wav', footage: 'sources/footage.mp4' }
const look = {
  size: 112,
  minSize: 64,
  lineHeight: 0.8,
  maxLines: 2,
  zones: { upper: 0.27, middle: 0.5, lower: 0.66 },
  safeX: 539,
}
const settings = {
  action: 'lyric_motion_render',
  inputs,
  width: 1080,
  height: 1920,
  fps: 30,
  loudness: -14,
  maxTruePeak: 0,
  look,
}
const step = { kind: 'built_in', settings, reads: Object.values(inputs) }

test('settings are read', () => {
  const { action: _, ...value } = settings
  expect(parseLyricRender(step)).toEqual({ ok: true, value })
})

test('everything that is wrong with the settings is reported at once', () => {
  const changed = {
    ...settings,
    inputs: { ...inputs, plan: '', cover: 'a' },
    height: 0,
    loudness: 0,
    quality: 5,
    look: {
      ...look,
      minSize: 113,
      lineHeight: 2.01,
      safeX: 540,
      zones: { upper: 0.27, middle: 1 },
      colour: 'red',
    },
  }
  expect(lyricMotionStepProblems({ ...step, settings: changed, reads: [inputs.song] })).toEqual([
    'needs settings.inputs.plan, the path of the plan it reads.',
    'has inputs.footage "sources/footage.mp4", which it does not read (it reads sources/song.wav).',
    'has the input "cover", which the render does not take.',
    'needs settings.height, a whole number above 0 (it has 0).',
    'needs settings.loudness, in LUFS below 0, such as -14 (it has 0).',
    'has the setting "quality", which the lyric render does not take (only inputs, width, height, fps, loudness, maxTruePeak, look).',
    'has look.minSize 113, bigger than look.size 112.',
    'needs look.lineHeight between 0.8 and 2 (it has 2.01).',
    'needs look.zones.middle, its centre as a share of the height above 0 and below 1 (it has 1).',
    'needs look.zones.lower, its centre as a share of the height above 0 and below 1 (it has missing).',
    'has the look "colour", which the lyric render does not take.',
    'has look.safeX, which leaves no room for any type across the picture.',
  ])
})

test.each([
  ['ai', { lyricMotion: 'own_line', clip: { minSeconds: 10, maxSeconds: 20 } }, 0],
  ['ai', { lyricMotion: 'own_line', clip: { minSeconds: 20, maxSeconds: 10 } }, 1],
  ['ai', { lyricMotion: 'karaoke' }, 1],
  ['ai', { prompt: 'Write' }, 0],
  ['built_in', { action: 'align_lyrics' }, 2],
  ['built_in', { action: 'constructor' }, 0],
  ['tool', { action: 'align_lyrics' }, 0],
  ['ai', 'none', 0],
])('an %s step with %j has %i problems', (kind, stepSettings, count) => {
  expect(lyricMotionStepProblems({ kind, settings: stepSettings })).toHaveLength(count)
})
