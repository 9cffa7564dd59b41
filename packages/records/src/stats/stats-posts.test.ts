/*
 * Checks the Post table from the raw answer to its order and its best Post. The rows are built as
 * the service would send them and go through readStatsPosts before they are sorted, so the sorting
 * tests also depend on the reader accepting them. Ages are measured against one fixed time instead
 * of the clock.
 */
import { expect, test } from 'vitest'
import {
  bestStatsPost,
  cellOf,
  readStatsPosts,
  type StatsPostRow,
  sortStatsPosts,
  statsPostRowKey,
} from './stats-posts.ts'

const NOW = Date.parse('2025-03-10T12:00:00Z')
const ASKED = { pageId: 'page1', days: 7, platform: 'all' } as const
const NONE = { value: null, why: 'Not read yet.' }
const STORY = {
  story: true,
  storyCells: { replies: { value: 2, why: null }, follows: NONE, skipped: NONE },
}

/**
 * Makes a row that reads well by itself; `more` is laid over it last, so a case can replace or add
 * any field.
 */
function row(postId: string, engagement: number | null, more: object = {}) {
  const cell = { value: 1, why: null }
  const rate = engagement === null ? NONE : { value: engagement, why: null }
  return {
    postId,
    title: postId,
    pipelineId: 'line1',
    pipelineName: 'Tips',
    publishedAt: '2025-03-01T12:00:00Z',
    latestPublishedAt: '2025-03-01T12:00:00Z',
    cells: { views: cell, likes: cell, comments: cell, shares: cell, saves: cell, engagement: rate },
    platforms: [],
    ...more,
  }
}

/**
 * The answer repeats the tab that is asked for, so a refusal about the tab can only come from the
 * rows.
 */
function read(posts: readonly object[], tab: 'all' | 'feed' | 'stories' = 'all') {
  const body = { pageId: 'page1', days: 7, platform: 'all', tab, timeZone: 'europe/paris', posts }
  return readStatsPosts(body, { ...ASKED, tab })
}

function rowsOf(...posts: readonly object[]): readonly StatsPostRow[] {
  const answer = read(posts)
  if (!answer.ok) throw new Error(answer.problems.join())
  return answer.value.posts
}

// The last value is what the refusal names; undefined means that the table must be read, and then
// its time zone must come back in its proper spelling.
test.each([
  ['a Story on its tab', [row('a', 1, STORY)], 'stories', undefined],
  ['a Story in the feed', [row('a', 1, STORY)], 'feed', 'Posts of the tab that was asked for'],
  ['a Story without its cells', [row('a', 1, { story: true })], 'all', 'Posts it can draw'],
  ['a Reel with Story cells', [row('a', 1, { storyCells: STORY.storyCells })], 'all', 'Posts it can draw'],
  ['a Reel that is a copy', [row('a', 1, { sharedFromReel: true })], 'all', 'Posts it can draw'],
  ['times that run backwards', [row('a', 1, { publishedAt: '2025-03-02' })], 'all', 'Posts it can draw'],
] as const)('a table with %s is read or refused', (_, posts, tab, what) => {
  const answer = read(posts, tab)
  expect(answer.ok ? answer.value.timeZone : answer.problems).toEqual(
    what ? [`The answer is not the Post table of ${what}.`] : 'Europe/Paris',
  )
})

test('rows without a number come last either way, and equal ones newest first', () => {
  const later = { publishedAt: '2025-03-02T12:00:00Z', latestPublishedAt: '2025-03-02T12:00:00Z' }
  const rows = rowsOf(
    row('none', null),
    row('reel', 0.2, { ...STORY, sharedFromReel: true }),
    row('reel', 0.2),
    row('new', 0.2, later),
    row('best', 0.5),
  )
  const sorted = (direction: 'asc' | 'desc') =>
    sortStatsPosts(rows, { column: 'engagement', direction }).map(statsPostRowKey)
  // Both rows of the Reel have the same rate and time, so their keys decide, and `new` precedes
  // them because it went out a day later.
  expect(sorted('desc')).toEqual(['best', 'new', 'reel', 'reel/story', 'none'])
  // Only the numbers turn round; the order among equals and the place of `none` stay.
  expect(sorted('asc')).toEqual(['new', 'reel', 'reel/story', 'best', 'none'])
  // The Story copy is the only row with replies, so it leads even in rising order.
  const [first] = sortStatsPosts(rows, { column: 'replies', direction: 'asc' })
  expect(first && statsPostRowKey(first)).toBe('reel/story')
  expect(rows[0] && cellOf(rows[0], 'replies')).toEqual({
    value: null,
    why: 'Only Stories have this number.',
  })
})

test('a Post whose numbers still change is not the best', () => {
  const at = (time: string) => ({ latestPublishedAt: time })
  // The limits are tried to the second. Three days before NOW is 12:00:00 on 7 March, so `young`
  // is one second too new; for a Story the limit here is 22 hours, 14:00:00 on 9 March. The rows
  // keep an early publishedAt, which shows that the latest time decides.
  const rows = rowsOf(
    row('young', 0.9, at('2025-03-07T12:00:01Z')),
    row('young-story', 0.8, { ...STORY, ...at('2025-03-09T14:00:01Z') }),
    row('story', 0.7, { ...STORY, ...at('2025-03-09T14:00:00Z') }),
    row('old', 0.6),
  )
  expect(bestStatsPost(rows, NOW)?.postId).toBe('story')
  expect(bestStatsPost(rowsOf(row('none', null)), NOW)).toBeUndefined()
})
