import { expect, test } from 'vitest'
import { checkPullBack } from '../post-sheet/changes/post-pull-back.ts'
import {
  channelLabel,
  channelsToReconnect,
  type PostChannel,
  readChannel,
  readPublishOutcome,
  readStories,
} from './post-channels.ts'

const channel = {
  channelId: 'c1',
  platform: 'instagram',
  name: 'noa.cooks',
  included: true,
  state: 'failed',
  publishAt: null,
  publishedAt: null,
  lastError: null,
} as const satisfies PostChannel

test.each([
  [{ needsCheck: true }, { needsCheck: true }],
  [{ state: 'published', needsCheck: true }, { state: 'published' }],
  [{ youtubePrivacy: 'public', youtubeHeld: true }, {}],
  [
    { platform: 'youtube', youtubePrivacy: 'public', youtubeHeld: true, trialReel: true },
    { platform: 'youtube', youtubePrivacy: 'public', youtubeHeld: true },
  ],
  [{ platform: 'youtube', youtubePrivacy: 'all', youtubeHeld: true }, { platform: 'youtube' }],
  [{ held: { why: 'x_count', until: 'soon' } }, { held: { why: 'x_count', until: null } }],
  [{ login: 'constructor', retryAt: 'soon', skipReason: 1, inboxDraft: 'true' }, {}],
])('a Channel with %j keeps %j', (given, kept) => {
  expect(readChannel({ ...channel, ...given })).toEqual({ ...channel, ...kept })
})

test.each([{ publishAt: undefined }, { lastError: 3 }, { state: 'gone' }, { channelId: 'a b' }])(
  'a Channel with %j does not read',
  broken => {
    expect(readChannel({ ...channel, ...broken })).toBeUndefined()
    expect(readStories([{ ...channel, ...broken }, channel])).toEqual([{ ...channel, placement: 'story' }])
  },
)

test('a Post that stands on a platform already cannot be deleted', () => {
  const read = readChannel({ ...channel, state: 'scheduled', platformPostId: '178' })
  expect(checkPullBack('delete', { state: 'scheduled', channels: read ? [read] : [] })).toEqual({
    ok: false,
    rule: 'going_out',
  })
})

test('a Channel is named by its account only beside another of its platform', () => {
  const other = { ...channel, channelId: 'c2', name: 'noa.bakes' }
  const story = { ...channel, placement: 'story' } as const
  expect(channelLabel(channel, [channel, story])).toBe('Instagram')
  expect(channelLabel(other, [channel, other])).toBe('Instagram · noa.bakes')
  expect(channelLabel(story, [channel, other, story])).toBe('Instagram · noa.cooks Story')
})

test('Channels wait for a new login until it is mended', () => {
  const skipped = { ...channel, state: 'skipped', skipReason: 'login_expired' } as const
  const channels: PostChannel[] = [
    skipped,
    { ...skipped, login: 'connected' },
    channel,
    { ...channel, login: 'disconnected' },
    { ...channel, login: 'disconnected', included: false },
  ]
  expect(channelsToReconnect(channels)).toEqual([channels[0], channels[3]])
})

test.each([
  [1, 2, true],
  [0, 2, false],
  [2, 2, false],
  [1.5, 3, false],
])('published on %d of %d is an outcome: %s', (published, of, isOutcome) => {
  expect(readPublishOutcome({ published, of })).toEqual(isOutcome ? { published, of } : undefined)
})
