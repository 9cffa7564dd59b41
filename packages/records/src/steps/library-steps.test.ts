import { expect, test } from 'vitest'
import { libraryPictureOrder, parseLibraryMusicStep, parseLibraryPicturesStep } from './library-steps.ts'

const pictures = { settings: { action: 'library_scenes' }, reads: ['plan/shots.json'] }
const music = { settings: { action: 'library_music' }, reads: ['plan/brief.json', 'voice/voice.mp3'] }

test('what a step does not say is taken as usual', () => {
  expect(parseLibraryPicturesStep(pictures)).toEqual({
    ok: true,
    value: { action: 'library_scenes', width: 1080, height: 1920, seconds: 4, fps: 30 },
  })
  expect(parseLibraryMusicStep(music)).toEqual({ ok: true, value: { tailSeconds: 12 } })
  expect(parseLibraryMusicStep({ ...music, settings: { ...music.settings, tailSeconds: 0 } })).toEqual({
    ok: true,
    value: { tailSeconds: 0 },
  })
})

test.each<[object, readonly string[]]>([
  [
    { width: 1081, height: 4098 },
    [
      'has settings.width 1081, which is not an even whole number of pixels from 64 to 4096.',
      'has settings.height 4098, which is not an even whole number of pixels from 64 to 4096.',
    ],
  ],
  [
    { action: 'library_music', seconds: null, fps: 0, prompt: 'a' },
    [
      'needs settings.action "library_pictures" or "library_scenes", the actions that make pictures from the Library (it has "library_music").',
      'has settings.seconds null, which is not a whole number of seconds from 1 to 15.',
      'has settings.fps 0, which is not a whole number from 12 to 60.',
      'has the setting "prompt", which a step that makes pictures from the Library does not take (only width, height, seconds, fps).',
    ],
  ],
])('a pictures step with %o is refused', (change, problems) => {
  const settings = { ...pictures.settings, ...change }
  expect(parseLibraryPicturesStep({ ...pictures, settings })).toEqual({ ok: false, problems })
})

test('a music step without its files is refused', () => {
  const settings = { action: 'library_music', tailSeconds: 61, tail_seconds: 5 }
  expect(parseLibraryMusicStep({ settings, reads: ['a'] })).toEqual({
    ok: false,
    problems: [
      'has settings.tailSeconds 61, which is not a whole number of seconds from 0 to 60.',
      'has the setting "tail_seconds", which the Library music step does not take (only tailSeconds).',
      'reads exactly two files, the brief and the voice, and it reads 1.',
    ],
  })
})

test('shots walk through the pictures from a start of their own', () => {
  // The hash of no text is 2166136261, which leaves 1 by 3.
  expect(libraryPictureOrder(3, 5, '')).toEqual([1, 2, 0, 1, 2])
  expect(libraryPictureOrder(0, 5, '')).toEqual([])
})
