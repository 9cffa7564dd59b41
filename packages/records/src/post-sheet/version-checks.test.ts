import { expect, test } from 'vitest'
import { readCheck, worthKnowingSentences } from './version-checks.ts'

const SAID = [{ of: 'Too loud.', problem: 'חזק מדי.' }]

test.each([
  [
    { passed: true, reason: null, notRun: true, notes: 7 },
    { passed: true, reason: null, notRun: true },
  ],
  [{ passed: false, reason: null, notRun: true }, undefined],
  [
    { passed: false, reason: 'Too loud.', he: SAID },
    { passed: false, reason: 'Too loud.', he: SAID },
  ],
  [
    { passed: true, reason: 'Fine.', he: [], notes: [] },
    { passed: true, reason: 'Fine.' },
  ],
  [{ passed: false, reason: null, he: SAID }, undefined],
  [{ passed: true, reason: null, notes: [' '] }, undefined],
  [
    { passed: true, reason: null, shots: [1, 36_000] },
    { passed: true, reason: null },
  ],
  [{ reason: null }, undefined],
])('the Check %j reads as %j', (value, check) => {
  expect(readCheck(value)).toEqual(check)
})

test('what is worth knowing comes from the notes, else from the reason of a passed Check', () => {
  const reason = '  Worth knowing: The end is quiet. '
  const checks = [
    { passed: false, reason, notes: [' One. ', 'Two.'] },
    { passed: false, reason },
    { passed: true, reason },
  ]
  expect(worthKnowingSentences(checks)).toEqual([
    { check: 1, sentence: 'One.' },
    { check: 1, sentence: 'Two.' },
    { check: 3, sentence: 'The end is quiet.' },
  ])
})
