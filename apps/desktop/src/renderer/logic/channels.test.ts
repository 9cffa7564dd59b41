/*
 * Checks the sentences that the Channel wording functions build for login state, disconnecting,
 * finishing a login and reconnecting from a Post. Cases about a whole Channel spread a few fields
 * over one connected Instagram Channel, so a row shows just what it changes. Clock and time zone
 * are passed in, which keeps the expected words the same on any machine.
 */
import type { ScreenChannel } from '@vellora/records/channels/channels-screen.ts'
import { expect, test } from 'vitest'
import {
  channelLoginWords,
  channelsConnectedWords,
  disconnectChannelWords,
  reconnectingWords,
} from './channels.ts'

const NOW = Date.parse('2026-03-10T12:00:00Z')
const CHANNEL: ScreenChannel = {
  id: 'c1',
  platform: 'instagram',
  name: 'bakery',
  login: 'connected',
  loginExpiredAt: null,
  lastPublishedAt: null,
  next: null,
  pipelines: [],
  postsAhead: 0,
}
const [RYE, SPELT] = [
  { id: 'p1', name: 'Rye' },
  { id: 'p2', name: 'Spelt', pausesOnDisconnect: true },
] as const

// The ages are 30 seconds, 5 minutes, 28 hours and 8 days before NOW. The 28-hour row reads as
// yesterday because the calendar day counts there, not a 24-hour limit.
test.each([
  [null, 'Login expired'],
  ['2026-03-10T11:59:30Z', 'Login expired just now'],
  ['2026-03-10T11:55:00Z', 'Login expired 5 min ago'],
  ['2026-03-09T08:00:00Z', 'Login expired yesterday'],
  ['2026-03-02T08:00:00Z', 'Login expired on Mon 2 Mar'],
])('a login that expired at %s', (loginExpiredAt, words) => {
  expect(channelLoginWords({ login: 'login_expired', loginExpiredAt }, NOW, 'UTC')).toBe(words)
})

// The first four fragments run across the end of one sentence and the start of the next, so they
// also pin the order of the body's parts.
test.each<[Partial<ScreenChannel>, string]>([
  [{}, 'Nothing publishes to bakery on Instagram right now. Posts already'],
  [
    { pipelines: [RYE], postsAhead: 1 },
    'Rye stops publishing to bakery on Instagram. 1 Post still to go out',
  ],
  [
    { pipelines: [RYE, SPELT] },
    'Rye and Spelt stop publishing to bakery on Instagram. Spelt has no other Channel',
  ],
  [
    { pipelines: [RYE], login: 'login_expired' },
    'its login expired. Posts already published stay up on Instagram. Vellora deletes the expired login',
  ],
  [{ platform: 'youtube' }, "deletes the channel's YouTube Stats"],
])('disconnecting %j says what stops', (given, words) => {
  expect(disconnectChannelWords({ ...CHANNEL, ...given }, [], true).body.join(' ')).toContain(words)
})

test.each([
  ['the same account', { postsAhead: 2 }, 'Its 2 waiting Posts will publish on time.'],
  ['another account', { id: 'c2' }, "Pick it in a Pipeline's Channels to start publishing there."],
  ['one that was disconnected', { id: 'c2', pipelines: [RYE] }, 'Posts publish there again.'],
  [
    'one whose Pipeline paused without it',
    { id: 'c2', pipelines: [{ ...SPELT, isPaused: true }], postsAhead: 1 },
    'Spelt is paused. Press Resume on it to publish there again.',
  ],
] as const)('a login that ends with %s says what publishes now', (_, given, words) => {
  // The expired Channel has 2 Posts waiting, yet the row for another account expects no mention of
  // them: the text is built from the Channels that came back, not from those before.
  const expired = { ...CHANNEL, login: 'login_expired', postsAhead: 2 } as const
  expect(channelsConnectedWords('instagram', [expired], [{ ...CHANNEL, ...given }]).text).toBe(words)
})

test('a Channel is named in the question only beside another of its platform', () => {
  // The Channel itself is in the list, as the function expects, so the second entry alone decides
  // whether the platform is shared.
  const title = (other: ScreenChannel) => disconnectChannelWords(CHANNEL, [CHANNEL, other], true).title
  expect(title({ ...CHANNEL, platform: 'x' })).toBe('Disconnect Instagram?')
  expect(title({ ...CHANNEL, id: 'c2' })).toBe('Disconnect Instagram · bakery?')
})

test('the logins opened from a Post are named together', () => {
  const opened = (['instagram', 'tiktok', 'x'] as const).map(platform => ({ platform, name: 'bakery' }))
  expect(reconnectingWords([], ['x'])).toBeNull()
  expect(reconnectingWords(opened, [])?.title).toBe('Connecting Instagram, TikTok and X again.')
})
