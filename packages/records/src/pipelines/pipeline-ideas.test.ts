/*
 * Tests how ideas are checked, read and moved, and how a Pipeline's Post numbers are picked and
 * worded for them. The stats tests build their rows with `row` and measure age against the fixed
 * `NOW`, so they do not depend on the day they run.
 */
import { expect, test } from 'vitest'
import { ideaStatsFrom, ideaStatsLine } from '../stats/idea-stats.ts'
import type { StatsPostRow } from '../stats/stats-posts.ts'
import { checkIdea, placeIdea, readPipelineIdeas } from './pipeline-ideas.ts'

test('a typed idea becomes one line', () => {
  // 99 waiting ideas is one below the limit, so another still fits.
  expect(checkIdea({ text: '  Two \n  lines\t' }, 99)).toEqual({ ok: true, value: { text: 'Two lines' } })
})

// The last case breaks two rules at once, 201 characters and 100 ideas waiting, and expects both,
// the text's first.
test.each([
  [{}, 0, ['required']],
  [{ text: ' \n ' }, 0, ['required']],
  [{ text: 5 }, 0, ['invalid']],
  [{ text: 'a\u200Bb' }, 0, ['characters']],
  [{ text: 'a'.repeat(201) }, 100, ['too_long', 'too_many']],
])('an idea is refused (%#)', (typed, waiting, rules) => {
  const checked = checkIdea(typed, waiting)
  expect(checked.ok ? [] : checked.problems.map(({ rule }) => rule)).toEqual(rules)
})

// One idea has an id that is no record id and one is null; each gives its own problem, and one bad
// idea fails the whole list.
test('a list with ideas that do not read says so for each', () => {
  const idea = { id: 'a', text: 'Tip', addedBy: null, addedAt: '2025-03-01T12:00:00Z' }
  const body = { pageId: 'page', pipelineId: 'p', ideas: [idea, { ...idea, id: '../a' }, null] }
  const wrong = 'The answer lists an idea this app cannot show.'
  expect(readPipelineIdeas(body, 'page', 'p')).toEqual({ ok: false, problems: [wrong, wrong] })
  expect(readPipelineIdeas({ ...body, ideas: [idea] }, 'page', 'p')).toMatchObject({
    value: { ideas: [idea] },
  })
})

// Places count in the list without the moved idea: for 2, 'a' leaves b, c, d and goes in after
// 'c'. 9 is held to 3, the end, and -4 and NaN become 0.
test.each([
  [2, ['b', 'c', 'a', 'd'], 'c', 2],
  [9, ['b', 'c', 'd', 'a'], 'd', 3],
  [-4, ['a', 'b', 'c', 'd'], null, 0],
  [Number.NaN, ['a', 'b', 'c', 'd'], null, 0],
])('an idea moved to place %d', (wanted, order, after, place) => {
  expect(placeIdea(['a', 'b', 'c', 'd'], 'a', wanted)).toEqual({ order, after, place })
})

/**
 * The title defaults to the engagement number, so the expected titles below show which rows were
 * picked.
 */
function row(
  engagement: number | null,
  title = `${engagement}`,
  more: Partial<StatsPostRow> = {},
): StatsPostRow {
  const cell = (value: number | null) => (value === null ? { value, why: 'None' } : { value, why: null })
  const cells = { views: cell(1500), likes: cell(0), comments: cell(0), shares: cell(0), saves: cell(0) }
  const at = '2025-01-01T12:00:00Z'
  const names = { postId: title, title, pipelineId: 'p', pipelineName: 'Tips' }
  return {
    ...names,
    publishedAt: at,
    latestPublishedAt: at,
    platforms: [],
    cells: { ...cells, engagement: cell(engagement) },
    ...more,
  }
}
const NOW = Date.parse('2025-02-01')

// Each of the other rows must be left out: one went out 12 hours before `NOW`, one is another
// Pipeline's, one has no engagement. The two at 0.9 would lead the best if they counted. Five rows
// are enough for stats, three give null.
test('an idea leans on the best and the worst Posts whose numbers stand', () => {
  const rows = [row(0.02), row(0.05, 'He said\n"yes"'), row(0.01), row(0.03), row(0.04)]
  const others = [
    row(0.9, 'new', { latestPublishedAt: '2025-01-31T12:00:00Z' }),
    row(0.9, 'x', { pipelineId: 'q' }),
    row(null),
  ]
  const stats = ideaStatsFrom([...rows, ...others], 'p', NOW)
  expect(stats?.best.map(({ title }) => title)).toEqual(["He said 'yes'", '0.04'])
  expect(stats?.worst.map(({ title }) => title)).toEqual(['0.01', '0.02'])
  expect(ideaStatsFrom([...rows.slice(2), ...others], 'p', NOW)).toBeNull()
})

test('a Post is told with its numbers', () => {
  const post = { title: 'Tip', engagement: 0.042, views: 1500 }
  expect(ideaStatsLine(post)).toBe('"Tip": 4.2% Engagement rate, 1.5K views')
  expect(ideaStatsLine({ ...post, views: null })).toBe('"Tip": 4.2% Engagement rate')
})
