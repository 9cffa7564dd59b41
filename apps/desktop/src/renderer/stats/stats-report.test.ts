/*
 * Checks the exported report at its edges: a date number in a zone ahead of UTC, and a report with
 * more lines and longer names than the limits allow. The large report is passed through
 * `readStatsReport` as a whole before single parts of it are compared.
 */
import type { StatsPostRow } from '@vellora/records/stats/stats-posts.ts'
import { readStatsReport } from '@vellora/records/stats/stats-report.ts'
import { expect, test } from 'vitest'
import { excelDateNumber, statsReport } from './stats-report.ts'

test("a date is numbered on the Page's clock, without its seconds", () => {
  // 20:59:30Z is 23:59 on 30 June in Jerusalem, three hours ahead in summer. That is minute 1439
  // of day 45473, and the 30 seconds are dropped.
  expect(excelDateNumber('2024-06-30T20:59:30Z', 'Asia/Jerusalem')).toBeCloseTo(45_473 + 1439 / 1440, 8)
})

test('the report of a very large Page keeps to the limits, with its newest rows', () => {
  const cell = { value: 1, why: null }
  const cells = { views: cell, likes: cell, comments: cell, shares: cell, saves: cell, engagement: cell }
  // 2600 Posts on two platforms make 5200 lines by platform, 200 over the limit, so the oldest
  // Posts, 0 to 99, lose both of theirs.
  const rows = Array.from({ length: 2600 }, (_, place): StatsPostRow => {
    const at = new Date(place * 60_000).toISOString()
    return {
      postId: `post${place}`,
      title: `Post ${place}`,
      pipelineId: 'line0',
      pipelineName: 'Line',
      publishedAt: at,
      latestPublishedAt: at,
      cells,
      platforms: [
        { platform: 'instagram', cells, watch: cell },
        { platform: 'tiktok', cells, watch: cell },
      ],
    }
  })
  // Each name has 2500 characters, and there are more Pipelines than colours in the palette.
  const pipelines = Array.from({ length: 30 }, (_, place) => ({
    pipelineId: `line${place}`,
    name: 'Long '.repeat(500),
    off: false,
    posts: 1,
    views: place,
    engagement: 0,
    change: null,
    why: null,
    skipped: null,
    share: 0,
    best: null,
  }))
  const ask = { pageId: 'page1', days: 90, platform: 'all', pipeline: null, tab: 'all' } as const
  const report = statsReport({
    pageName: 'Page',
    pipelineName: null,
    now: 0,
    view: { pageId: 'page1', platforms: [], headline: { ...ask, updatedAt: null, cards: [] } },
    posts: { ...ask, timeZone: 'UTC', posts: rows },
    pipelines: { ...ask, pipelines },
  })
  expect(readStatsReport(report)).toBeDefined()
  // Table 3 is the one by platform, after the headline numbers, the Pipelines and the Posts.
  expect(report.tables[3]?.lead).toEqual(['Only the newest 5000 rows are listed.'])
  expect(report.tables[3]?.rows.at(-1)?.[0]?.text).toBe('Post 100')
  // The chart still adds up all 2600 Posts, as only the tables' lines are cut.
  expect(report.charts[0]?.bars.map(bar => bar.value)).toEqual([2600, 2600])
})
