import { expect, test } from 'vitest'
import { readScheduleAt } from '../../posts/schedule-time.ts'
import { readChannelEdits, readSavedChannels } from './channel-edits.ts'
import { readRetryPublishRefused, retryPublishRefusalText } from './publish-retry.ts'

test('edits of Channels are kept with their times in full', () => {
  const channels = [
    { channelId: 'a', publishAt: '2025-03-01T12:00:00Z' },
    { channelId: 'b', included: false, note: 'x' },
  ]
  expect(readChannelEdits({ channels })).toEqual({
    ok: true,
    value: [
      { channelId: 'a', publishAt: '2025-03-01T12:00:00.000Z' },
      { channelId: 'b', included: false },
    ],
  })
})

test.each([
  [[], ['Say which Channels to change.']],
  [new Array(51).fill(null), ['Change at most 50 Channels at once.']],
  [
    [{ included: 1 }, { channelId: 'a' }],
    ['Channel 1 has no id.', 'Channel 2 has nothing to change.'],
  ],
  [
    [{ channelId: 'a', included: 1, trialReel: null, publishAt: null }],
    [
      'Channel 1 is neither ticked nor unticked.',
      "Channel 1's trial reel is neither ticked nor unticked.",
      "Channel 1's time is not a time (an ISO 8601 time in UTC).",
    ],
  ],
  [
    [
      { channelId: 'a', included: true },
      { channelId: 'a', included: false },
    ],
    ['A Channel is listed twice.'],
  ],
])('the edits %j are refused', (channels, problems) => {
  expect(readChannelEdits({ channels })).toEqual({ ok: false, problems })
})

test('a saved Channel says when it goes out, or that it goes with the Post', () => {
  const saved = { channelId: 'a', included: true, publishAt: null }
  expect(readSavedChannels({ channels: [saved] })).toEqual({ ok: true, value: [saved] })
  expect(readSavedChannels({ channels: [saved, { channelId: 'a', included: true }] })).toEqual({
    ok: false,
    problems: ['Channel 2 of the answer cannot be read.'],
  })
})

test.each([
  ['2025-03-01T12:00:01Z', '2025-03-01T12:00:01.000Z'],
  ['2025-03-01T12:00:00Z', ['That time has passed. Pick a later one.']],
  ['2025-02-31T12:00:00Z', ['The time to schedule the Post for is not a time (an ISO 8601 time in UTC).']],
])('a Post scheduled for %s: %j', (typed, expected) => {
  const read = readScheduleAt(typed, Date.parse('2025-03-01T12:00:00Z'))
  expect(read.ok ? read.value : read.problems).toEqual(expected)
})

test('a publish retry says which logins stand in its way, or what became of the Post', () => {
  const dead = ['instagram', 'tiktok', 'tiktok'].map((platform, index) => ({
    channelId: `c${index}`,
    platform,
  }))
  const refused = readRetryPublishRefused({ error: 'login_dead', state: 'failed', stillDead: dead })
  expect(refused).toEqual({ refusal: 'login_dead', state: 'failed', stillDead: dead })
  expect(retryPublishRefusalText('login_dead', 'failed', refused?.stillDead)).toBe(
    'Connect Instagram and TikTok again first. A Manager does that on Connections, and then Publish now posts it.',
  )
  expect(retryPublishRefusalText('not_failed', 'scheduled')).toBe(
    'This Post is not Failed any more. Look at it again: it is scheduled.',
  )
})
