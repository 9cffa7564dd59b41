/*
 * Checks which film style a brief picks out, and what the guide then tells the AI to open. The
 * paths come from a made-up placeOf, so the expected texts show how the guide joins a pack's id
 * and a file's path.
 */
import { expect, test } from 'vitest'
import { FILM_STYLES } from './film-styles.ts'
import { HYPERFRAMES_PRESET_PACKS, LAUNCH_FILM_PRESET_PACKS, type PresetPack } from './preset-packs.ts'
import { presetNamedIn, presetsGuide } from './presets-guide.ts'

/**
 * Without a path the result ends in a slash, as the "Folder:" line of the last test expects.
 */
const placeOf = ({ id }: PresetPack, path = '') => `/presets/${id}/${path}`

test.each([
  ['Make it RETRO-SYNTHWAVE!', 'Retro Synthwave'],
  ['Bauhaus, with one-line drawings', undefined],
  ['Aurora Glass, or else Shape Morph', 'Aurora Glass'],
  ['Shape Morph, or else Aurora Glass', 'Shape Morph'],
])('%s asks for %s', (brief, style) => {
  expect(presetNamedIn(brief, FILM_STYLES)?.name).toBe(style)
})

test('of the film styles, the guide tells only the one that the brief names', () => {
  const style = presetNamedIn('blueprint: Cyanotype Blueprint', FILM_STYLES)
  // The pattern has no m flag, so its $ is the end of the whole guide: no other path may follow
  // the STYLE.md line.
  expect(presetsGuide(HYPERFRAMES_PRESET_PACKS, placeOf, style)).toMatch(
    /The brief names the film style "Cyanotype Blueprint"\. .*:\n {2}\/presets\/film-styles\/paper-styles\/styles\/blueprint\/STYLE\.md$/,
  )
  expect(presetsGuide(HYPERFRAMES_PRESET_PACKS, placeOf, undefined)).not.toContain('STYLE.md')
})

test('a launch film is told of its own skills, and of no style', () => {
  // A style is passed in on purpose, to show that one outside the given packs adds no lines.
  const guide = presetsGuide(LAUNCH_FILM_PRESET_PACKS, placeOf, FILM_STYLES[0], { launchFilm: true })
  expect(guide.startsWith('Launch film skills\n\n')).toBe(true)
  expect(guide).toContain('\n\nLaunch film skill\nFolder: /presets/launch-film/\nIndex: ')
  expect(guide).toContain('\n  /presets/launch-film/references/sound.md (the one track, ')
  expect(guide).not.toContain('film style')
})
