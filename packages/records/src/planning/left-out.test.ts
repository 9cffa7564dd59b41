import { expect, test } from 'vitest'
import type { RequestPart } from './fit/fit-answer.ts'
import { leftOutOf, leftOutPlanningLine, readLeftOut, readLeftOutNamed } from './left-out.ts'

function part(what: string, more: Partial<RequestPart> = {}): RequestPart {
  return { kind: 'scene', what, from: 'vellora', point: false, cannot: true, ...more }
}

const gap = { trait: 'beat_cuts', kind: 'footage', point: false, says: 'fast cuts' } as const

test.each([
  [[part('a sea', { cannot: false })], [], []],
  [[part('a bear')], [], [' Vellora cannot make this part (a bear), so the Posts are made without it ']],
  [[part('a bear'), part('a cat')], [], [' these parts (a bear; a cat)', ' without them ']],
  [
    [part('a bear'), part('a cat', { point: true })],
    [gap],
    [
      ' The point of the request (a cat) ',
      'cannot make a bear; fast cuts either',
      'the video',
      '(a bear; a cat; fast cuts)',
    ],
  ],
])('the agent is told what is left out (%#)', (parts, gaps, expected) => {
  const line = leftOutPlanningLine({ parts }, gaps)
  expect(line === '').toBe(expected.length === 0)
  for (const words of expected) expect(line).toContain(words)
  expect(line.includes('the video the Member likes')).toBe(gaps.length > 0)
})

test('an entry that does not read leaves the others their place', () => {
  const named = readLeftOutNamed([
    { name: ' The\nbear ', asked: { wanted: 'bears' } },
    'The cat',
    { name: 'The dog' },
  ])
  expect(leftOutOf({ parts: [part('a bear'), part('a cat'), part('a dog')] }, named)).toEqual([
    { kind: 'scene', point: false, name: 'The bear' },
    { kind: 'scene', point: false },
    { kind: 'scene', point: false, name: 'The dog' },
  ])
})

test('what a card keeps as left out is read without what is wrong', () => {
  const name = `${'word '.repeat(11)}longer words`
  expect(
    readLeftOut([
      { kind: 'footage' },
      { kind: 'footage', point: true, trait: 'zooms', name },
      { kind: 'sound', point: false, fromVideo: true, trait: 'sound' },
    ]),
  ).toEqual([
    { kind: 'footage', point: true, name: 'word '.repeat(11).trim() },
    { kind: 'sound', point: false, fromVideo: true, trait: 'sound' },
  ])
})
