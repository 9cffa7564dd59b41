import { HEBREW } from '@vellora/hebrew/he.ts'
import { channel, version } from '@vellora/records/agent/fixtures/post-sheet.ts'
import { addWords, spokenIn } from '@vellora/records/core/words.ts'
import type { SheetFailure } from '@vellora/records/making/making-failure.ts'
import type { PostChannel } from '@vellora/records/posts/post-channels.ts'
import { goesOutTo } from '@vellora/records/posts/post-places.ts'
import { expect, test } from 'vitest'
import { channelStateLines } from './post-channels.ts'
import { failureNote, stepWhyLine } from './post-retries.ts'
import { checksLine, heldBackWords, slotLine, versionRow } from './post-sheet.ts'
import { filmLineWords } from './post-sheet-words.ts'

const NOW = Date.parse('2026-03-10T08:00:00Z')
const CHANNEL: PostChannel = { ...channel, platform: 'tiktok', name: 'bakes' }
const PASSED = { passed: true, reason: null }
const FAILED = { passed: false, reason: 'Too quiet.' }
const NOT_RUN = { ...PASSED, notRun: true } as const

test.each([
  [null, 'Not run yet'],
  [[NOT_RUN], 'No Check applies'],
  [[PASSED, PASSED, PASSED, NOT_RUN, NOT_RUN], '3 of 3 passed, 2 not run'],
  [[PASSED, FAILED, PASSED, FAILED, NOT_RUN], "Didn't pass: checks 2 and 4 (1 not run)"],
])('the Checks in one line, case %#', (checks, text) => {
  expect(checksLine(checks).text).toBe(text)
})

test.each([
  [{}, 'Perhaps 3 Higgsfield credits, for an order that was never answered'],
  [{ elevenlabs: 9 }, 'Perhaps 3 Higgsfield credits more, for an order that was never answered'],
])('what a Version may have cost comes on top only of what it surely cost (%j)', (spent, perhaps) => {
  const made = { ...version, spent, perhapsSpent: { higgsfield: 3 } }
  expect(versionRow(made, NOW, 'UTC', false).perhaps).toBe(perhaps)
})

test.each([
  [[PASSED, FAILED], false, 'The finished video did not pass.'],
  [null, false, 'Its Checks did not run.'],
  [[PASSED], true, 'The Checks found something a fix would change.'],
  [[PASSED], false, 'No title.'],
])('why Autopilot held a Post back, case %#', (checks, fixKept, short) => {
  expect(heldBackWords(checks, false, fixKept, ' No title. ').short).toBe(short)
})

test.each([
  [null, null, 'Slot Today 14:00 · in 6 h'],
  ['2026-03-10T11:00:00Z', null, 'Today 11:00 · in 3 h'],
  ['2026-03-10T11:00:00Z', '2026-03-10T10:00:00Z', 'Today 10:00 · in 2 h'],
  [null, '2026-03-10T10:00:00Z', 'Today 10:00 · in 2 h'],
])('a Post of its own time %s, whose only Channel has %s, is headed "%s"', (publishAt, channelAt, line) => {
  const channels = [{ ...CHANNEL, publishAt: channelAt }]
  const post = {
    state: 'scheduled',
    slotAt: '2026-03-10T14:00:00Z',
    publishAt,
    format: 'reel',
    channels,
  } as const
  expect(slotLine(post, NOW, 'UTC')).toBe(line)
})

test.each<[Partial<PostChannel>, string, string | null]>([
  [{ included: false, state: 'failed', lastError: 'No.' }, 'Off for this Post', null],
  [{ state: 'failed', lastError: 'No.' }, 'Failed', 'No.'],
  [{ state: 'skipped', skipReason: 'login_expired', login: 'connected' }, 'Skipped: connected again', null],
  [{ state: 'retrying', retryAt: '2026-03-10T09:30:00Z' }, 'Retrying at 11:30', null],
  [{ state: 'published', inboxDraft: true, publishedAt: '2026-03-10T07:00:00Z' }, 'TikTok draft 09:00', null],
  [
    { state: 'published', publishedAt: '2026-03-10T07:30:00Z', missedAt: '2026-03-10T06:00:00Z' },
    'Published 09:30',
    'It was due Today 08:00, when the online service was away.',
  ],
  [{ platform: 'youtube', youtubePrivacy: 'unlisted' }, 'Not sent', 'Goes out Unlisted on YouTube.'],
])('a Channel with %o reads "%s"', (facts, text, reason) => {
  const post = { state: 'failed', slotAt: '2026-03-10T07:00:00Z', publishAt: null } as const
  const { lines } = channelStateLines([{ ...CHANNEL, ...facts }], post, NOW, 'Asia/Jerusalem')
  expect(lines).toMatchObject([{ text, reason }])
})

test('a disconnected Channel is not promised to a Post that waits for its time', () => {
  const channels = [CHANNEL, { ...CHANNEL, channelId: 'c2', name: 'breads', login: 'disconnected' }] as const
  const post = { state: 'scheduled', slotAt: '2026-03-10T09:00:00Z', publishAt: null } as const
  expect(channelStateLines(channels, post, NOW, 'UTC').lines).toMatchObject([
    { text: 'Scheduled Today 09:00', reason: null },
    { text: 'Not connected', reason: 'Connect it again to post there.' },
  ])
  expect(goesOutTo({ channels })).toEqual(['TikTok · bakes'])
})

test.each<[Partial<SheetFailure>, RegExp]>([
  [{ maker: 'gone', slotCame: true }, /^Its Maker is no longer/],
  [{ remake: 'Script' }, /makes Script again, and the steps after it/],
  [{ remake: 'Script', at: '2026-03-01T00:00:00Z' }, /makes the whole Post again\.$/],
  [{ kind: 'credit_cap', cap: 80 }, /^Raise the Credit cap/],
  [{ kind: 'credit_cap', cap: 40 }, /is now 80 credits/],
])('what Retry step does after %o', (facts, note) => {
  const failure: SheetFailure = {
    kind: 'step_failed',
    step: 'Video',
    why: '',
    tool: null,
    cap: null,
    creditCap: 80,
    at: '2026-03-10T07:00:00Z',
    maker: 'you',
    slotCame: false,
    ...facts,
  }
  expect(failureNote(failure, NOW)).toMatch(note)
})

test.each([
  ['No sound. Try again.', 'Video: No sound.'],
  ['The file is broken, and nothing can read it', 'Video: The file is broken.'],
  ['It was refused (POST /videos answered 403).', 'Video: It was refused.'],
  ['🥖'.repeat(30), 'Video'],
  ['It said: \u2068No sound.\u2069 It was paid for.', 'Video: It said: \u2068No sound.\u2069'],
  ['It said: \u2068No. Nor later.\u2069', 'Video: It said: \u2068No.\u2069'],
])('"%s" is cut at a pause or a word', (why, line) => {
  expect(stepWhyLine({ step: 'Video', why }, 36)).toBe(line)
})

test.each([
  ['Film', '1:26, 1920×1080, wide', '1:26, \u20661920×1080\u2069, לרוחב'],
  ['Features', 'Plan, with key taps', 'Plan, with key taps'],
  ['Screens', '7 presses in 3 features, captured from the product', '7 לחיצות ב-3 יכולות, צולמו מהמוצר'],
  ['Music', 'Dawn, with key taps', 'Dawn, עם צלילי הקלדה'],
  ['Self-check', 'Passed, 3 fixed', 'עברה, 3 תוקנו'],
  ['Frames sheet', '31 frames, one every 2.8 s', '31 תמונות, אחת כל 2.8 שנ׳'],
])('what is in a film is told in Hebrew: %s', (label, text, hebrew) => {
  addWords('he', HEBREW)
  expect(spokenIn('he', () => filmLineWords({ label, text }))).toBe(hebrew)
  expect(filmLineWords({ label, text })).toBe(text)
})
