import { expect, test } from 'vitest'
import {
  platformsNamed,
  publishNowRefusalText,
  readPublishedNow,
  readPublishNowRefused,
} from './channel-login.ts'
import {
  type ChannelTile,
  channelActions,
  channelTiles,
  connectedSince,
  readChannelsOfPage,
  readPausedPipelines,
  type ScreenChannel,
} from './channels-screen.ts'
import { xPostsUsedUpBellText } from './x-month.ts'

const CHANNEL: ScreenChannel = {
  id: 'c1',
  platform: 'instagram',
  name: 'harbour',
  login: 'connected',
  loginExpiredAt: null,
  lastPublishedAt: null,
  next: null,
  pipelines: [{ id: 'l1', name: 'Runs', pausesOnDisconnect: true }],
  postsAhead: 0,
}
const ANSWER = { pageId: 'p1', pageName: 'Bakery', access: 'manager', managers: ['Ana'], channels: [CHANNEL] }

test('every platform has a tile, one with two Channels has two', () => {
  const tiles = channelTiles([CHANNEL, { ...CHANNEL, id: 'c2' }])
  expect(tiles.map(({ kind, platform }) => `${platform} ${kind}`)).toEqual([
    'instagram channel',
    'instagram channel',
    'tiktok none',
    'youtube none',
    'x none',
    'facebook none',
  ])
})

const expired: ChannelTile = {
  kind: 'channel',
  platform: 'instagram',
  channel: { ...CHANNEL, login: 'login_expired' },
}
test.each([
  ['editor', expired, true, []],
  ['manager', expired, true, ['reconnect', 'disconnect']],
  ['manager', expired, false, ['disconnect']],
  ['manager', { kind: 'channel', platform: 'instagram', channel: CHANNEL }, true, ['disconnect']],
  ['manager', { kind: 'none', platform: 'x' }, true, ['connect']],
  ['manager', { kind: 'none', platform: 'x' }, false, []],
] as const)('%s, tile %#: connectable %s offers %j', (access, tile, connectable, actions) => {
  expect(channelActions({ access, tile, connectable })).toEqual(actions)
})

test("a Page's Channels are read, with the X posts where they are given", () => {
  expect(readChannelsOfPage(ANSWER, 'p1')).toEqual({ ok: true, value: ANSWER })
  const xPosts = { used: 3, of: null }
  expect(readChannelsOfPage({ ...ANSWER, xPosts }, 'p1')).toEqual({ ok: true, value: { ...ANSWER, xPosts } })
})

test.each([
  [
    { channels: [CHANNEL, { ...CHANNEL, login: 'disconnected' }, { ...CHANNEL, next: undefined }] },
    [2, 3].map(place => `Channel ${place} in the online service's answer is not a Channel of this Page.`),
  ],
  [
    { pageId: 'p2', managers: [''], xPosts: { used: -1, of: null } },
    [
      "The online service's answer is about another Page.",
      "The online service's answer does not name the Page's Managers.",
      "The online service's answer does not say how many X posts the Page has used this month.",
    ],
  ],
])('an answer with %j reports all that is wrong', (wrong, problems) => {
  expect(readChannelsOfPage({ ...ANSWER, ...wrong }, 'p1')).toEqual({ ok: false, problems })
})

test('a Channel counts as newly connected when it was not connected before', () => {
  const mended = { ...CHANNEL, id: 'c2' }
  const before: readonly ScreenChannel[] = [CHANNEL, { ...mended, login: 'login_expired' }]
  expect(connectedSince(before, [CHANNEL, mended, { ...mended, platform: 'x' }], 'instagram')).toEqual([
    mended,
  ])
})

test('the Pipelines that a disconnect paused are named', () => {
  expect(readPausedPipelines({ pausedPipelines: [{ name: 'Runs' }, null, {}] })).toEqual(['Runs'])
  expect(readPausedPipelines(null)).toEqual([])
})

test('Publish now answers with Channels or with a refusal, never with half of one', () => {
  const ref = { channelId: 'c1', platform: 'x' } as const
  const answer = { id: 'post', state: 'publishing', publishing: [{ ...ref, more: 1 }], stillSkipped: [] }
  expect(readPublishedNow(answer)).toEqual({ ...answer, publishing: [ref] })
  expect(readPublishedNow({ ...answer, state: 'scheduled' })).toBeUndefined()
  expect(readPublishNowRefused({ error: 'login_dead', stillDead: [ref] })).toEqual({
    refusal: 'login_dead',
    stillDead: [ref],
  })
  expect(
    readPublishNowRefused({ error: 'login_dead', stillDead: [{ ...ref, platform: 'fax' }] }),
  ).toBeUndefined()
  expect(publishNowRefusalText('login_dead', [ref, ref])).toMatch(/^Connect X again first\./)
  expect(publishNowRefusalText('login_dead')).toBe('Connect the Channel again first.')
})

test('platforms are named once each', () => {
  expect(platformsNamed(['instagram', 'instagram', 'x'])).toBe('Instagram and X')
  expect(platformsNamed(['tiktok', 'instagram', 'x'])).toBe('TikTok, Instagram and X')
})

test('the bell says until when X Posts wait', () => {
  expect(xPostsUsedUpBellText({ page: null, until: null })).toBe(
    'This Page used all its X posts this month. X Posts wait for the 1st. The other Channels keep posting.',
  )
})
