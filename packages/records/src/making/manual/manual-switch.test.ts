/*
 * Checks the sentences that explain a refused switch into or out of Manual, and how the refusal is
 * read from a response body. The wording turns on how many Posts there are, whether one is paused,
 * and whether the viewer is its Maker.
 */
import { expect, test } from 'vitest'
import { type PostInMaking, readSwitchRefused, switchRefusedText } from './manual-switch.ts'

const post: PostInMaking = {
  id: 'p1',
  goesOutAt: '2026-03-02T09:00:00Z',
  state: 'creating',
  maker: 'studio2',
}
const paused: PostInMaking = { ...post, state: 'waiting_for_cost_approval' }
const other: PostInMaking = { ...post, maker: 'noa' }
const name = 'The Post for Tomorrow at 09:00'

/**
 * Fixes the clock at noon UTC on the day before the Post goes out, which is what makes its name
 * say Tomorrow.
 */
function said(
  refusal: 'manual_post_in_making' | 'agent_post_in_making',
  posts: readonly PostInMaking[],
  viewer: string | null,
) {
  return switchRefusedText(
    { refusal, posts },
    { now: Date.parse('2026-03-01T12:00:00Z'), timeZone: 'UTC', viewer },
  )
}

// With no viewer the Post is spoken of as the reader's own, but a Post with a null maker belongs
// to somebody else once there is a viewer.
test.each([
  [[], 'noa', 'A Post is being made by hand. Finish it or let it go'],
  [[post], null, `${name} is being made by hand. Finish it or let it go`],
  [
    [{ ...post, maker: null }],
    'noa',
    `${name} is being made by hand. Ask its Maker to finish it or let it go`,
  ],
  [
    [paused],
    'noa',
    `${name} is being made by hand, and waits for an OK to an extra cost. Only its Maker can OK it: ask @studio2 to OK it, or to stop making it,`,
  ],
  [[post, post], 'noa', '2 Posts are being made by hand. Ask their Makers to finish them or let them go'],
])('a Pipeline cannot leave Manual %#', (posts, viewer, text) => {
  expect(said('manual_post_in_making', posts, viewer)).toBe(`${text} before switching away from Manual.`)
})

test('several Posts are told apart by their Makers', () => {
  // Viewer noa makes one of the three, which gives the mixed sentence. The single paused Post is
  // enough to add the last one.
  expect(said('manual_post_in_making', [post, paused, other], 'noa')).toBe(
    '3 Posts are being made by hand. Finish or let go the ones you make, and ask the other Makers to finish theirs or let them go before switching away from Manual. Open a paused Post to see what it waits for.',
  )
  expect(said('agent_post_in_making', [post], 'noa')).toBe(
    `${name} is being made by the app. Wait until it is made before switching to Manual.`,
  )
})

test('a refusal reads without the Posts that are damaged', () => {
  // An empty maker only becomes null and its Post is kept, while an unknown state or a null entry
  // drops out whole.
  const posts = [{ ...post, maker: '' }, { ...post, state: 'lost' }, null]
  expect(readSwitchRefused({ error: 'agent_post_in_making', posts })).toEqual({
    refusal: 'agent_post_in_making',
    posts: [{ ...post, maker: null }],
  })
  expect(readSwitchRefused({ error: 'manual_post_in_making', posts: 'p1' })?.posts).toEqual([])
  expect(readSwitchRefused({ error: 'full', posts })).toBeNull()
})
