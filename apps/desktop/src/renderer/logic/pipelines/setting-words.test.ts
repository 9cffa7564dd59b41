import { DEFAULT_FORMAT_SETTINGS } from '@vellora/records/posts/pipeline-format.ts'
import { expect, test } from 'vitest'
import { autopilotReadiness, stopTimeLabel } from './autopilot.ts'
import { colourOfHsv, darkenUntilReadable, hsvOf, readColourCode, TEXT_SWATCHES } from './colours.ts'
import { formatChangeWords } from './setting-words.ts'

test.each([
  [{}, { format: 'picture' }, 'The Format is now Picture. Each Post has 1 picture.'],
  [{ format: 'picture' }, { format: 'picture', picturesTo: 8 }, 'Each Post has 1 to 8 pictures.'],
  [{ format: 'story' }, {}, 'The Format is now Reel.'],
  [{}, { alsoStory: true }, 'Each Reel is also shared as a Story.'],
  [{}, { storyKind: 'video' }, null],
] as const)('a Format change from %j to %j', (before, after, words) => {
  expect(
    formatChangeWords({ ...DEFAULT_FORMAT_SETTINGS, ...before }, { ...DEFAULT_FORMAT_SETTINGS, ...after }),
  ).toBe(words)
})

test.each([
  ['#ffffff', '#757575'],
  ['#ff5a3c', '#cc4830'],
  ['#ffc83d', '#8f7022'],
  ['#5B3FD9', '#5B3FD9'],
  ['#fff', '#fff'],
])('%s is darkened to %s', (colour, darkened) => {
  expect(darkenUntilReadable(colour)).toBe(darkened)
})

test('a colour survives the picker, and only a whole code is taken', () => {
  for (const { colour } of TEXT_SWATCHES) expect(colourOfHsv(hsvOf(colour))).toBe(colour)
  expect([' FF6B57', '#ff6b5', '##ff6b57'].map(readColourCode)).toEqual(['#ff6b57', undefined, undefined])
})

test.each([
  ['2026-02-12T23:10:00Z', '08:10'],
  ['2026-02-12T11:05:00Z', 'Thu 20:05'],
  ['2026-02-03T05:05:00Z', '3 Feb 14:05'],
  ['2026-02-14T05:05:00Z', '14 Feb 14:05'],
])("a stop at %s reads %s on the Page's clock", (at, label) => {
  expect(stopTimeLabel(at, Date.parse('2026-02-13T03:00:00Z'), 'Asia/Tokyo')).toBe(label)
})

test('Autopilot opens with the third good Post', () => {
  expect(autopilotReadiness({ good: 2 })).toMatchObject({
    unlocked: false,
    chip: '2 of 3',
    dots: [true, true, false],
  })
  expect(autopilotReadiness({ good: 3 })).toMatchObject({ unlocked: true, chip: 'Ready', explained: null })
})
