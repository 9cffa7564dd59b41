import type { SheetFailure } from '@vellora/records/making/making-failure.ts'
import type { PostChannel } from '@vellora/records/posts/post-channels.ts'
import { expect, test } from 'vitest'
import { channelStateLines } from './post-channels.ts'
import { failureNote, stepWhyLine } from './post-retries.ts'
import { checksLine, heldBackWords } from './post-sheet.ts'

const NOW = Date.parse('2026-03-10T08:00:00Z')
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
  [[PASSED, FAILED], false, 'The finished video did not pass.'],
  [null, false, 'Its Checks did not run.'],
  [[PASSED], true, 'The Checks found something a fix would change.'],
  [[PASSED], false, 'No title.'],
])('why Autopilot held a Post back, case %#', (checks, fixKept, short) => {
  expect(heldBackWords(checks, false, fixKept, ' No title. ').short).toBe(short)
})

test.each<[Partial<PostChannel>, string, string | null]>([
  [{ included: false, state: 'failed', lastError: 'No.' }, 'Off for this Post', null],
  [{ state: 'failed', lastError: 'No.' }, 'Failed', 'No.'],
  [{ state: 'skipped', skipReason: 'login_expired', login: 'connected' }, 'Skipped: connected again', null],
  [{ state: 'retrying', retryAt: '2026-03-10T09:30:00Z' }, 'Retrying at 11:30', null],
  [{ state: 'published', inboxDraft: true, publishedAt: '2026-03-10T07:00:00Z' }, 'TikTok draft 09:00', null],
  [{ platform: 'youtube', youtubePrivacy: 'unlisted' }, 'Not sent', 'Goes out Unlisted on YouTube.'],
])('a Channel with %o reads "%s"', (facts, text, reason) => {
  const channel: PostChannel = {
    channelId: 'c1',
    platform: 'tiktok',
    name: 'bakes',
    included: true,
    state: 'waiting',
    publishAt: null,
    publishedAt: null,
    lastError: null,
    ...facts,
  }
  const post = { state: 'failed', slotAt: '2026-03-10T07:00:00Z', publishAt: null } as const
  expect(channelStateLines([channel], post, NOW, 'Asia/Jerusalem').lines).toMatchObject([{ text, reason }])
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
  ['🥖'.repeat(30), 'Video'],
])('"%s" is cut at a pause or a word', (why, line) => {
  expect(stepWhyLine({ step: 'Video', why }, 36)).toBe(line)
})
