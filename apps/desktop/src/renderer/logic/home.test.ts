import type { HomePostRow } from '@vellora/records/home/home-rows.ts'
import { expect, test } from 'vitest'
import { homeCardGroups, homeTopLine, slotCountdown, storyExpiryWords } from './home.ts'

const NOW = Date.parse('2026-03-12T12:00:00Z')
const after = (minutes: number) => new Date(NOW + minutes * 60_000).toISOString()

function post(id: string, minutes: number, more: Partial<HomePostRow>): HomePostRow {
  const place = { pageId: 'page', pipelineId: 'line', pipelineName: 'Daily', slotAt: after(minutes) }
  return {
    id,
    ...place,
    publishAt: null,
    state: 'unclaimed',
    reconnect: [],
    maker: null,
    manual: false,
    ...more,
  }
}

const POSTS = [
  post('free', 1440, {}),
  post('by hand', 120, {
    state: 'creating',
    manual: true,
    maker: { id: 'me', username: 'me', you: true, offline: false },
  }),
  post('made', 60, { state: 'needs_approval' }),
  post('failed', -1440, { state: 'failed' }),
  post('being made', 5000, { state: 'creating' }),
  post('scheduled', 30, { state: 'scheduled' }),
]

test('cards are grouped by day, soonest first, with those made by hand leading their day', () => {
  const { groups, needing } = homeCardGroups(POSTS, () => 'editor', NOW, 'UTC')
  expect(groups.map(({ day, cards }) => [day, ...cards.map(card => card.post.id)])).toEqual([
    ['today', 'by hand', 'made'],
    ['tomorrow', 'free'],
    ['later', 'being made'],
    ['earlier', 'failed'],
  ])
  expect(needing).toBe(4)
})

test('a Viewer has no cards, and nothing is picked up where this Computer does not make', () => {
  expect(homeCardGroups(POSTS, () => 'viewer', NOW, 'UTC').groups).toEqual([])
  expect(
    homeCardGroups(
      POSTS,
      () => 'editor',
      NOW,
      'UTC',
      () => false,
    ).counts.pick_up,
  ).toBe(0)
})

test('a Clip stands at the Slot that its approval gives it', () => {
  const clip = post('clip', 1440, { state: 'needs_approval', clipAt: after(120) })
  const { groups } = homeCardGroups([clip], () => 'editor', NOW, 'UTC')
  expect(groups.map(({ day, cards }) => [day, cards[0]?.goesOutAt])).toEqual([['today', after(120)]])
})

test.each([
  [0, 'Failed at 12:00', true],
  [0.1, 'in 1 min', true],
  [59.5, 'in 1 h', true],
  [120.3, 'in 2 h 1 min', true],
  [250, 'in 4 h', false],
  [2160, 'in 2 days', false],
])('a Slot %d minutes away reads "%s"', (minutes, text, hot) => {
  expect(slotCountdown(after(minutes), NOW, 'UTC')).toEqual({ text, hot })
})

test.each([
  [[], 0, 'Nothing needs you right now · Thursday 12 March'],
  [['Rye'], 1, 'Rye · 1 thing needs you · Thursday 12 March'],
  [['Rye', 'Oat'], 5, 'Across your 2 Pages · 5 things need you · Thursday 12 March'],
])('the top line for %j with %i to do', (names, needing, line) => {
  expect(homeTopLine(names, needing, NOW, 'UTC')).toBe(line)
})

test.each([
  [undefined, null],
  ['2026-03-13T09:00:00Z', 'Expires at the next Story Slot, 09:00'],
  ['2026-03-14T09:00:00Z', 'Expires at the next Story Slot, Sat 14 Mar 09:00'],
])('a Story that expires at %s', (at, words) => {
  expect(storyExpiryWords(at, NOW, 'UTC')).toBe(words)
})
