/*
 * Runs a whole edit plan through manualFields and talkingPlanFields and compares the labels and
 * values in order. The plan points at heard words by their place, counted from 0.
 */
import { expect, test } from 'vitest'
import { manualFields } from './manual-fields.ts'
import { talkingPlanFields } from './talking-plan-fields.ts'

test('the card of an edit plan shows words where the plan has numbers, and leaves out what is empty', () => {
  const heard = 'Um never chill your bred. It goes stale.'
    .split(' ')
    .map((word, n) => ({ word, start: n / 2, end: n / 2 + 0.4 }))
  // Both ends of a range count, so 0 to 0 cuts Um alone. The empty list gets no row, and
  // correcting only the capital of never is not listed under Spelling.
  const plan = {
    keep: { from: 0, to: 7 },
    cut: [{ from: 0, to: 0, why: 'filler' as const }],
    key: [2, 7],
    topics: [{ word: 4, icon: 'bread', what: 'a loaf' }],
    hook: 'Stop that',
    more: [],
    spelling: [
      { word: 4, text: 'bread.' },
      { word: 1, text: 'Never' },
    ],
  }
  const shown = talkingPlanFields(manualFields(plan, {}), plan, heard)
  expect(shown.map(({ label, value }) => [label, value])).toEqual([
    ['Kept words', 'Never chill your bread.\nIt goes stale.'],
    ['Cut words', 'Um (Filler)'],
    ['Key words', 'chill, stale'],
    ['3D pictures', 'bread: a loaf'],
    ['Hook', 'Stop that'],
    ['Spelling', 'bred → bread'],
  ])
})
