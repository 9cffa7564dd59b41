import { expect, test } from 'vitest'
import { STATS_CHANNELS } from '../../stats/window-calls.ts'
import { askHandlers } from '../fixtures/ask-handlers.ts'
import { statsHandlers } from './stats.ts'

const NOT_SET_UP = 'This build of Vellora has no address for the online service, so it cannot read Stats.'

test.each([
  ['headline', ['../x', 30], "That is not a Page of Vellora's."],
  [
    'headline',
    ['page1', 30, 'all', '../x'],
    'Stats shows the last 7, 28 or 90 days, on all platforms or one.',
  ],
  ['posts', ['page1', '28', '', '../x', 'reels'], "That is not a Pipeline of Vellora's."],
  ['posts', ['page1', 7, 'tiktok', null, 'reels'], 'Stats has the tabs All, Feed and Stories.'],
  ['bestTimes', ['page1', 7, 'all', null, 'reels'], NOT_SET_UP],
  ['pipelines', ['page1', 7, 'all', '../x', 'feed'], NOT_SET_UP],
] as const)('%s of %j answers: %s', async (verb, asked, message) => {
  const ask = askHandlers(statsHandlers(undefined))
  expect(await ask<unknown>(STATS_CHANNELS[verb], ...asked)).toMatchObject({ ok: false, message })
})
