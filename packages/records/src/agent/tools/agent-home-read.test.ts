import { expect, test } from 'vitest'
import type { HomePageRow, HomePostRow, HomeState } from '../../home/home-rows.ts'
import { homePageAnswer } from './agent-home-read.ts'

const NOW = Date.parse('2026-11-25T12:00:00Z')
const page: HomePageRow = {
  id: 'page',
  name: 'Noa cooks',
  colour: '#5b3fd9',
  logo: null,
  timeZone: 'UTC',
  access: 'editor',
  making: false,
}
const post = (id: string, more: Partial<HomePostRow> = {}): HomePostRow => ({
  id,
  pageId: 'page',
  pipelineId: 'pipe',
  pipelineName: 'Recipes',
  slotAt: '2026-11-25T16:00:00.000Z',
  publishAt: null,
  state: 'needs_approval',
  reconnect: [],
  maker: null,
  manual: false,
  ...more,
})

test('what waits is counted as Home counts it', () => {
  const posts = [
    post('approve'),
    post('failed Checks', { needsFix: true, slotAt: '2026-11-25T14:00:00.000Z' }),
    post('no Maker here', { state: 'unclaimed' }),
    post('elsewhere', { pageId: 'other' }),
    post('missed', { slotAt: '2026-11-25T10:00:00.000Z' }),
  ]
  const home: HomeState = { phase: 'ready', pages: [page], posts }
  const [, counts, ...cards] = homePageAnswer(page, home, NOW, 'Asia/Tokyo').split('\n')
  expect(counts).toContain(': 3 things for the Member: 2 to approve, 0 to pick up, 1 to fix. ')
  expect(cards).toEqual([
    '- 2026-11-25 19:00: a Post (id missed) of the Pipeline ⟦Recipes⟧, to approve. Its time has passed.',
    '- 2026-11-25 23:00: a Post (id failed Checks) of the Pipeline ⟦Recipes⟧, to fix: it did not pass its Checks.',
    '- 2026-11-26 01:00: a Post (id approve) of the Pipeline ⟦Recipes⟧, to approve.',
  ])
  expect(homePageAnswer(page, { phase: 'unreachable' }, NOW, 'UTC')).toContain('shows nothing')
})
