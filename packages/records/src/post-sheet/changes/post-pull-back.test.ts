/*
 * Checks when a Post may be pulled back or deleted, which answers count as done, and how refusals
 * are worded. The first table runs both ways on the same Post, because they part on hand-made,
 * unapproved and failed Posts.
 */
import { expect, test } from 'vitest'
import { checkPullBack, type PostToPullBack, pullBackRefusalText, readPulledBack } from './post-pull-back.ts'

/**
 * A Channel on which nothing has gone out.
 */
const WAITS = { state: 'scheduled' }
/**
 * The state still says 'scheduled', but the platform's id shows that the post is out, so the id
 * has to outweigh the state.
 */
const SENT = { state: 'scheduled', platformPostId: '17' }

/**
 * Gives a Post with one untouched Channel unless `more` replaces it.
 */
function post(state: PostToPullBack['state'], more: Partial<PostToPullBack> = {}): PostToPullBack {
  return { state, channels: [WAITS], ...more }
}

// The last two columns are the refusals expected for pulling back and for deleting; undefined
// means it is allowed. A failed Post can be deleted, but with `needsCheck` on its Channel the same
// deletion is refused as 'going_out'.
test.each([
  ['a scheduled Post', post('scheduled'), undefined, undefined],
  ['a test Post', post('needs_approval', { trial: true }), 'wrong_state', 'wrong_state'],
  ['a Post made by hand', post('scheduled', { manual: true }), 'manual', undefined],
  [
    'a Post that went out on one Channel',
    post('scheduled', { channels: [WAITS, SENT] }),
    'going_out',
    'going_out',
  ],
  ['a Post that is going out', post('publishing'), 'going_out', 'going_out'],
  ['a Post that waits for approval', post('needs_approval'), 'wrong_state', undefined],
  ['a failed Post', post('failed', { channels: [{ state: 'failed' }] }), 'wrong_state', undefined],
  [
    'a failed Post that may have gone out',
    post('failed', { channels: [{ state: 'failed', needsCheck: true }] }),
    'wrong_state',
    'going_out',
  ],
  ['an expired Post', post('expired'), 'wrong_state', 'wrong_state'],
])('%s is pulled back or deleted only while nothing is out', (_, asked, pullBack, deleted) => {
  const refusalOf = (way: 'pull_back' | 'delete') => {
    const check = checkPullBack(way, asked)
    return check.ok ? undefined : check.rule
  }
  expect([refusalOf('pull_back'), refusalOf('delete')]).toEqual([pullBack, deleted])
})

test('an answer counts only for the Post and the way that were asked for', () => {
  expect(readPulledBack('pull_back', { id: 'a', state: 'needs_approval' }, 'a').ok).toBe(true)
  // 'expired' is the right answer to a deletion, not to a pull-back.
  expect(readPulledBack('pull_back', { id: 'a', state: 'expired' }, 'a').ok).toBe(false)
  // Here the state fits the deletion, but the answer is about Post 'b'.
  expect(readPulledBack('delete', { id: 'b', state: 'expired' }, 'a').ok).toBe(false)
})

// The state is where the Post stands when the refusal arrives, and it can change the sentence for
// one and the same code.
test.each([
  ['delete', 'going_out', 'failed', 'Part of this Post went out already'],
  ['delete', 'going_out', 'publishing', 'This Post has started going out'],
  ['pull_back', 'wrong_state', 'published', 'This Post has gone out already'],
  ['pull_back', 'wrong_state', 'needs_approval', "This Post isn't approved any more"],
  ['pull_back', 'wrong_state', 'failed', "This Post isn't waiting to go out any more"],
  ['delete', 'wrong_state', 'expired', "This Post won't go out already"],
  ['delete', 'wrong_state', null, "This Post isn't waiting to go out any more"],
] as const)('a refused %s (%s, now %s) says why', (way, refusal, state, start) => {
  expect(pullBackRefusalText(way, refusal, state)).toContain(start)
})
