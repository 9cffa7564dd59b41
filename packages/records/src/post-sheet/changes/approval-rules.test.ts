/*
 * Checks the rules for approving a Post or posting it now, and the readers of the service's
 * answers about both. The rules get a fixed `now`, so no result depends on the clock. The readers
 * get plain objects as the service might send them, with one field spoiled at a time or several at
 * once, to show what is refused and what is filled in. Refusals are followed from the raw answer
 * to the sentence that a person reads.
 */
import { expect, test } from 'vitest'
import {
  approveRefusalText,
  checkApprovePost,
  type PostToApprove,
  readApprovedPost,
  readApproveRefused,
} from './approval-rules.ts'
import { postNowQuestion, postNowRefusalText, readPostedNow, readPostNowRefused } from './post-now.ts'

const now = Date.parse('2025-03-01T12:00:00Z')
/**
 * Can be approved as it stands: its slot is an hour after `now`, and the Version being approved is
 * the latest.
 */
const post: PostToApprove = {
  state: 'needs_approval',
  slotAt: '2025-03-01T13:00:00Z',
  publishAt: null,
  now,
  latestVersion: 3,
  approving: 3,
}

// The rows change just the fields they name. A slot at exactly `now` has already come. One Channel
// time in the past is enough to refuse, though the Post's own slot is ahead, unless `late` is
// 'post_now'. The second row breaks two rules and shows that the state is told before the missing
// Version.
test.each<[Partial<PostToApprove>, unknown]>([
  [{}, { late: false }],
  [{ state: 'scheduled', latestVersion: null }, 'not_waiting'],
  [{ slotAt: '2025-03-01T12:00:00Z' }, 'slot_came'],
  [{ channelTimes: ['2025-03-01T11:00:00Z', null] }, 'slot_came'],
  [{ channelTimes: ['2025-03-01T11:00:00Z', null], late: 'post_now' }, { late: true }],
  [{ latestVersion: null }, 'nothing_made'],
  [{ approving: 2 }, 'version_changed'],
])('approving a Post with %j: %j', (given, expected) => {
  const check = checkApprovePost({ ...post, ...given })
  expect(check.ok ? check.value : check.rule).toEqual(expected)
})

test('a refusal in an unknown state keeps its code', () => {
  // A state that isn't known is read as null and doesn't spoil the refusal, so the text falls back
  // to the general sentence.
  const refused = readApproveRefused({ error: 'not_waiting', state: 'on_fire' })
  expect(refused).toEqual({ refusal: 'not_waiting', state: null })
  expect(approveRefusalText('not_waiting', null)).toBe('This Post is not waiting for approval.')
  expect(approveRefusalText('not_waiting', 'publishing')).toBe('This Post is already approved.')
  const noa = { id: '0f8fad5b-d9cb-469f-a165-70867728950e', username: 'noa' }
  const second = readPostNowRefused({ error: 'not_waiting', state: 'scheduled', approvedBy: noa })
  // With the approver known, the sentence names them in place of the general one.
  expect(second && postNowRefusalText(second.refusal, second.state, second.approvedBy)).toBe(
    'noa approved this Post before you.',
  )
  expect(readPostNowRefused({ error: 'slot_came' })?.refusal).toBe('slot_came')
  expect(postNowRefusalText('slot_came', null)).toBe(approveRefusalText('slot_came', null))
})

test("an approval's answer says who approved which Version, and when it goes out", () => {
  const answer = {
    id: 'p1',
    state: 'scheduled',
    version: 3,
    approvedAt: '2025-03-01T12:00:00Z',
    approvedBy: { id: 'u1', username: 'noa' },
  }
  // The time is turned into UTC, so 10:00 at +02:00 becomes 08:00. `editedCaptions` and
  // `postedNow` are missing from the answer and are filled in.
  expect(readApprovedPost({ ...answer, scheduledFor: '2025-03-02T10:00:00+02:00' }, 'p1')).toEqual({
    ok: true,
    value: { ...answer, editedCaptions: {}, postedNow: false, scheduledFor: '2025-03-02T08:00:00.000Z' },
  })
  // Problems are gathered, not stopped at the first: the state and Version 0 are both told.
  expect(readApprovedPost({ ...answer, state: 'publishing', version: 0 }, 'p1')).toEqual({
    ok: false,
    problems: [
      'The Post is not Scheduled in the answer.',
      'The approval does not say which Version it covers.',
    ],
  })
})

test('a Post posted now names the Channels it goes to', () => {
  const posting = [{ channelId: 'c1', platform: 'x' }]
  const answer = { id: 'p1', state: 'publishing', approved: true, at: '2025-03-01T12:00:00Z', posting }
  expect(readPostedNow(answer, 'p1')).toEqual(answer)
  // One unknown platform makes the whole answer unreadable; the entry isn't just left out.
  expect(readPostedNow({ ...answer, posting: [{ channelId: 'c1', platform: 'vine' }] }, 'p1')).toBeUndefined()
})

test('before a Post goes out now, every place is named, with the Stories of the Channels that are ticked', () => {
  const at = { publishAt: null, included: true }
  const instagram = { ...at, channelId: 'c1', platform: 'instagram', name: 'noa' } as const
  const facebook = { ...at, channelId: 'c2', platform: 'facebook', name: 'Noa · bakes' } as const
  const channels = [instagram, { ...facebook, included: false }]
  // Both Stories say they are included, but the second belongs to a Channel that isn't ticked
  // above. Its absence from `goesTo` shows that the Channel's tick decides.
  const stories = [instagram, facebook].map(channel => ({ ...channel, placement: 'story' as const }))
  expect(postNowQuestion({ approving: false, pipelineName: 'Recipes', channels, stories })).toEqual({
    title: 'Post now?',
    intro: 'This posts "Recipes" publicly right away, and not at its time, on:',
    goesTo: ['Instagram · noa', 'Instagram Story · noa'],
    confirm: 'Post now',
    leave: 'Not now',
  })
})
