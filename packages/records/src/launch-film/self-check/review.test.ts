/*
 * Pins down the edges of the self-check: which fixes of a review are kept, which answers are
 * refused, which moments get a snapshot, how long the stop sentence may be and how page edits
 * apply.
 */
import { expect, test } from 'vitest'
import { valueRead } from '../../core/parsed.ts'
import { englishText } from '../../core/sentence.ts'
import { applyPageEdits } from '../page-edits.ts'
import { readLaunchFilmReview } from './review.ts'
import { selfCheckStopSentence } from './self-check-rounds.ts'
import { snapshotMoments } from './snapshot-moments.ts'

// In the third row "Move" and "later" are parted by a full stop, so the plan pattern must not join
// them. The last two differ only in the upload.
test.each([
  ['Shorten the film by two bars.', false, 0],
  ['Change the heading to “Order fast”.', false, 0],
  ['Move the pill up. The scene after it is later.', false, 1],
  ['Show a click on the button.', false, 1],
  ['Show a click on the button.', true, 0],
])('of the fix "%s", with uploaded screens %s, %i is kept', (fix, isUploaded, kept) => {
  const review = valueRead(
    readLaunchFilmReview(
      { verdict: 'fix', fixes: [{ seconds: 3, problem: 'Wrong.', fix, plan: false }] },
      isUploaded,
    ),
  )
  expect([review?.fixes.length, review?.dropped.length]).toEqual([kept, 1 - kept])
})

// In the second row the second is a string, so that fix is passed over and the verdict stands with
// no fix.
test.each([
  [{ verdict: 'pass', fixes: [{ seconds: 1, problem: '', fix: '' }] }],
  [{ verdict: 'fix', fixes: [{ seconds: '1', problem: '', fix: '' }] }],
  [null],
])('the review %j cannot be used', answer => expect(readLaunchFilmReview(answer, false).ok).toBe(false))

test('the snapshots leave no gap, and a frame keeps its first label', () => {
  // The line starts on frame 299, the last before scene b at frame 300, so one frame has two
  // claims to a label.
  const plan = { typed: [{ text: 'H', start: 299 / 30, framesPerLetter: 1 }] }
  const moments = snapshotMoments({
    plan,
    shots: [
      { id: 'a', start: 0 },
      { id: 'b', start: 10 },
    ],
    trace: { elements: [], frames: [] },
    seconds: 60,
    fps: 30,
    found: [],
  })
  expect(moments).toContainEqual({ seconds: 9.97, label: 'end of a' })
  expect(moments.at(-1)).toEqual({ seconds: 59.97, label: 'end' })
  expect(
    Math.max(...moments.map(({ seconds }, place) => seconds - (moments[place - 1]?.seconds ?? 0))),
  ).toBeLessThanOrEqual(2.8)
})

// The first row has many faults of 104 characters, of which three fit. In the second not even one
// fits, so it is cut.
test.each([
  [30, 20, /found 30 things still wrong after 2 fixes.* 3\. Long.* And 27 more\./],
  [2, 200, /drawn\. 1\. Long.* And 1 more\./],
])('%i faults of %i words are told within the limit', (count, words, told) => {
  const ai = Array.from({ length: count }, () => ({
    seconds: 1,
    problem: `${'Long '.repeat(words)}end.`,
    fix: '',
  }))
  const sentence = englishText(selfCheckStopSentence({ round: 3, machine: [], ai, looked: true }, 2))
  expect(sentence).toMatch(told)
  expect(sentence.length).toBeLessThanOrEqual(600)
})

test('an edit is made only where its text stands exactly once, and sees the edits before it', () => {
  // "aa" stands twice in "aaa", as the two overlap, so it is missed. "$&" must land as plain text,
  // and the last edit finds the "c" that the second one wrote.
  const edits = [
    { find: 'aa', replace: '' },
    { find: 'b', replace: '$&c' },
    { find: 'c', replace: 'd' },
  ]
  expect(applyPageEdits('aaa b', edits)).toEqual({ html: 'aaa $&d', missed: ['aa'] })
})
