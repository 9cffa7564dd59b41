import type { HomePostRow } from '@vellora/records/home/home-rows.ts'
import { expect, test } from 'vitest'
import { homeCardGroups } from '../logic/home.ts'
import { dueNext } from './card-buttons.ts'
import { cardTimeLine } from './home-job-words.ts'

const NOW = Date.parse('2026-03-12T12:00:00Z')
const CLIP = {
  kind: 'fail',
  creator: 'NightBaker',
  platform: 'twitch',
  channelUrl: 'https://example.com/nightbaker',
  sourceLink: 'https://example.com/nightbaker/1',
  score: 8,
  reason: 'The tray slides off.',
} as const

function cardsOf(...posts: readonly (readonly [minutes: number, more: Partial<HomePostRow>])[]) {
  const rows = posts.map(
    ([minutes, more]): HomePostRow => ({
      id: `in ${minutes}`,
      pageId: 'page',
      pipelineId: 'line',
      pipelineName: 'Daily',
      slotAt: new Date(NOW + minutes * 60_000).toISOString(),
      publishAt: null,
      state: 'needs_approval',
      reconnect: [],
      maker: null,
      manual: false,
      ...more,
    }),
  )
  return homeCardGroups(rows, () => 'editor', NOW, 'UTC').groups.flatMap(({ cards }) => cards)
}

test('one main button stands out: that of the Post that goes out next, and only then that of a missed one', () => {
  const missed = [-30, {}] as const
  const toldOf = [10, { state: 'creating' }] as const
  expect(dueNext(cardsOf(missed, toldOf, [90, {}], [60, { state: 'unclaimed' }]), NOW)?.post.id).toBe('in 60')
  expect(dueNext(cardsOf(missed, toldOf), NOW)?.post.id).toBe('in -30')
  expect(dueNext(cardsOf(toldOf), NOW)).toBeUndefined()
})

test.each([
  ['whose making failed', { state: 'failed', failure: { step: 'Cut', why: 'No sound.' } }, undefined],
  ['that did not go out', { state: 'failed' }, 'Today 13:00'],
  ['that is being made', { state: 'creating' }, undefined],
  ['that waits for approval', { clipAt: '2026-03-12T18:00:00Z' }, 'Next free Slot: Today 18:00'],
] as const)('the card of a Clip %s never names the time at which it is let go', (_, more, line) => {
  const [card] = cardsOf([60, { clip: CLIP, ...more }])
  expect(card && cardTimeLine(card, NOW, 'UTC')).toBe(line)
})
