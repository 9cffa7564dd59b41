/*
 * Checks which maps of the week and which rows of By Pipeline are read, and which are refused
 * because their fields contradict each other. The cases lay a few fields over a good value, and
 * the answers repeat the request, so a refusal comes from those fields.
 */
import { expect, test } from 'vitest'
import { readBestTimesView } from './best-times-map.ts'
import { readStatsPipelines } from './stats-pipelines.ts'

const ASKED = { pageId: 'page1', days: 7, platform: 'all' } as const

const GOOD = { posts: 2, rate: 0.1, level: 4, rank: 1 }
test.each([
  ['a good hour', GOOD, true],
  ['no Posts and no rate', { posts: 0, rate: null, level: null, rank: null }, true],
  ['a rate of no Posts', { ...GOOD, posts: 0 }, false],
  ['a shade without a rate', { posts: 1, rate: null, level: 0, rank: null }, false],
  ['a fourth best hour', { ...GOOD, rank: 4 }, false],
  ['another hour', { ...GOOD, hour: 21 }, false],
])('a map of the week with %s reads: %s', (_, cell, ok) => {
  // Seven days with the hours 22 and 23; the case comes last in the spread, so it can even replace
  // the hour.
  const rows = Array.from({ length: 7 }, (_, weekday) =>
    [22, 23].map(hour => ({ weekday, hour, slots: [], ...cell })),
  )
  const map = { days: 7, platform: 'all', timeZone: 'UTC', firstHour: 22, posts: 3, rows }
  expect(readBestTimesView({ pageId: 'page1', map }, ASKED).ok).toBe(ok)
  // The rows begin at 22, so a first hour of 21 must be refused whatever the cell holds.
  expect(readBestTimesView({ pageId: 'page1', map: { ...map, firstHour: 21 } }, ASKED).ok).toBe(false)
})

const ROW = {
  pipelineId: 'line1',
  name: 'Tips',
  off: false,
  posts: 2,
  views: 10,
  engagement: 0.1,
  change: null,
  why: null,
  share: 1,
  best: { postId: 'a', title: 'A' },
}
/**
 * ROW has 2 Posts and no reason, so this alone is refused on All but is right on Stories.
 */
const UNRATED = { engagement: null, best: null }
test.each([
  ['all', {}, true],
  ['all', { off: true }, false],
  ['all', { off: true, posts: 0, ...UNRATED }, true],
  ['all', UNRATED, false],
  ['all', { ...UNRATED, why: 'Too few views.' }, true],
  ['all', { skipped: 0.5 }, false],
  ['all', { share: 1.5 }, false],
  ['stories', {}, false],
  ['stories', { ...UNRATED, skipped: 0.5 }, true],
] as const)('on the tab %s a Pipeline with %j reads: %s', (tab, more, ok) => {
  const body = { pageId: 'page1', days: 7, platform: 'all', tab, pipelines: [{ ...ROW, ...more }] }
  expect(readStatsPipelines(body, { ...ASKED, tab }).ok).toBe(ok)
})
