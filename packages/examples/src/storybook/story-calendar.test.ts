import { expect, test } from 'vitest'
import { allowedStories, ideaLanes, readStoryCalendar } from './story-calendar.ts'

const LANES = { road: { look: 'a road', voice: 'calm' }, forest: { look: 'trees', voice: 'warm' } }
const plain = { LANES, MOODS: ['quiet'], THEME_COOLDOWN: 2, THEMES: ['a', 'b', 'c'] }
const families = {
  ...plain,
  THEMES: undefined,
  SUBJECTS: { one: ['a', 'b'], two: ['c', 'd'], three: ['e'] },
  FAMILY_COOLDOWN: 1,
  RARE: { three: 3 },
}

test.each<[string, object, string]>([
  ['no calendar', { calendar: [] }, "has no usable settings.calendar: Hollowfern's lanes, themes and moods."],
  ['no lanes', { calendar: { LANES: {} } }, 'has a calendar without lanes.'],
  [
    'half a lane',
    { calendar: { LANES: { a: { look: 'x' } } } },
    'has a lane "a" without a look and a voice.',
  ],
  ['no moods', { calendar: { ...plain, MOODS: [] } }, 'has no usable calendar.MOODS: a list of moods.'],
  [
    'an empty family',
    { calendar: { ...families, SUBJECTS: { one: [] } } },
    'has no usable calendar.SUBJECTS: the subjects of each family.',
  ],
  [
    'half a rest',
    { calendar: { ...families, RARE: { one: 0.5 } } },
    'has no usable calendar.RARE: how many Posts each rare family rests.',
  ],
])('a calendar with %s is refused', (_, settings, problem) => {
  expect(() => readStoryCalendar({ ...settings })).toThrow(new Error(problem))
  expect(ideaLanes(settings)).toBe(undefined)
})

/** What may come after reels with these themes, the last of them in the lane "road". */
function themesAfter(calendar: object, ...themes: readonly string[]) {
  const briefs = themes.map(theme => ({ lane: 'road', theme }))
  return allowedStories(readStoryCalendar({ calendar }), briefs).themes.join('')
}

test.each([
  ['the newest rest', plain, 'abc', 'a'],
  ['none rests', { ...plain, THEME_COOLDOWN: 0 }, 'abc', 'abc'],
  ['all rest, so all may come', { ...plain, THEME_COOLDOWN: 3 }, 'abc', 'abc'],
  ['the newest family rests', families, 'a', 'cde'],
  ['a rare family rests longer', families, 'eac', 'b'],
  ['and then comes again', families, 'eacx', 'abde'],
  [
    'a family that rests whole offers what was used longest ago',
    { ...families, THEME_COOLDOWN: 9 },
    'bace',
    'bd',
  ],
  ['with a rest of 0 each family comes once', { ...families, FAMILY_COOLDOWN: 0, RARE: {} }, 'ax', 'cde'],
  ['before any comes again', { ...families, FAMILY_COOLDOWN: 0, RARE: {} }, 'ace', 'abde'],
])('themes: %s', (_, calendar, past, expected) => {
  expect(themesAfter(calendar, ...past)).toBe(expected)
})

test('no lane comes twice in a row, unless it is the only one', () => {
  const briefs = [{ lane: 'road', theme: 'x' }]
  const lanesOf = (lanes: object) =>
    allowedStories(readStoryCalendar({ calendar: { ...plain, LANES: lanes } }), briefs).lanes
  expect(lanesOf(LANES)).toEqual(['forest'])
  expect(lanesOf({ road: LANES.road })).toEqual(['road'])
})
