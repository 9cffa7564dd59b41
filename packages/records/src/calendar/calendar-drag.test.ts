import { expect, test } from 'vitest'
import { checkPostMove, postMoveRefusal, postMoveRefusalText } from './calendar-drag.ts'

const AT = '2025-03-06T09:00:00Z'
const KEPT = '2025-03-06T09:00:00.000Z'
const channel = (channelId: string, publishAt: unknown = null) => ({ channelId, publishAt })

test.each([
  [{ at: AT }, { kind: 'move', at: KEPT, platform: null }],
  [
    { at: AT, platform: 'x' },
    { kind: 'move', at: KEPT, platform: 'x' },
  ],
  [
    { at: 'soon', restore: { publishAt: AT, channels: [channel('a', AT), channel('b')] } },
    { kind: 'restore', timing: { publishAt: KEPT, channels: [channel('a', KEPT), channel('b')] } },
  ],
])('%j is a move', (typed, value) => {
  expect(checkPostMove(typed)).toEqual({ ok: true, value })
})

test.each([
  [{ at: '2025-02-30T09:00:00Z', platform: 'fax' }, ['The time to move', 'The platform to move']],
  [{ at: null }, ['The time to move']],
  [{ restore: null }, ['The times are']],
  [
    { restore: { channels: [channel('a'), channel('a'), channel('b', 'soon')] } },
    ["The Post's time is not", 'Channel 3 has no id', 'A Channel is listed twice.'],
  ],
])('%j is no move', (typed, starts) => {
  const check = checkPostMove(typed)
  expect(check.ok ? [] : check.problems).toEqual(starts.map(start => expect.stringContaining(start)))
})

test('a Post that is out stays, as a Clip does until it is approved, and a Viewer moves none', () => {
  expect(postMoveRefusal({ state: 'published' }, 'viewer')).toBe('viewer')
  expect(postMoveRefusal({ state: 'published' }, 'editor')).toBe('state')
  expect(postMoveRefusal({ state: 'publishing' }, 'editor')).toBeNull()
  expect(postMoveRefusal({ state: 'needs_approval' }, 'editor')).toBeNull()
  expect(postMoveRefusal({ state: 'needs_approval', isClip: true }, 'editor')).toBe('state')
  expect(postMoveRefusal({ state: 'scheduled', isClip: true }, 'editor')).toBeNull()
  expect(postMoveRefusalText('state', 'expired')).toBe("This Post's time ran out, so it stays where it is.")
  expect(postMoveRefusalText('state', null)).toBe('Published, failed and expired Posts stay where they are.')
})
