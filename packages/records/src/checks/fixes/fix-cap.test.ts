import { expect, test } from 'vitest'
import type { CostTool } from '../../costs/cost-tools.ts'
import {
  elevenLabsTriesOf,
  type FixCap,
  fixAllowance,
  fixCapFromElevenLabsTries,
  fixLinesOf,
  postSpendOf,
  receiptStepsOf,
} from './fix-cap.ts'

const PLATES = {
  id: 'plates',
  name: 'Plates',
  kind: 'tool',
  tool: 'higgsfield',
  settings: { action: 'plates' },
}

test.each<[FixCap, CostTool, number, number]>([
  ['small', 'higgsfield', 37.5, 7.5],
  ['small', 'heygen', 4.83, 0.96],
  ['small', 'elevenlabs', 7, 1],
  ['small', 'elevenlabs', 4, 0],
  ['one_post', 'heygen', 0.29, 0.29],
  ['one_post', 'elevenlabs', 7.9, 7],
  ['free', 'higgsfield', 100, 0],
  ['one_post', 'higgsfield', Number.NaN, 0],
])('%s fixes on %s of a Post that costs %d may cost %d', (fixCap, tool, make, allowance) => {
  expect(fixAllowance(fixCap, tool, make)).toBe(allowance)
})

test('the receipt sets money aside for fixes, unless they must be free', () => {
  const facts = { steps: [PLATES], fixCap: 'small' } as const
  expect(postSpendOf(facts)).toEqual([{ tool: 'higgsfield', make: 37.5, fixes: 7.5, most: 45 }])
  expect(receiptStepsOf(facts)).toMatchObject([
    { step: 'Plates', amount: 37.5 },
    {
      step: 'Fixes',
      job: 'Small paid fixes, only if a Check fails',
      amount: 7.5,
      kind: 'up_to',
      fixes: true,
    },
  ])
  expect(fixLinesOf({ ...facts, fixCap: 'free' })).toEqual([])
})

test.each([
  [1, 'small', 1],
  [2, 'one_post', 2],
  [3, 'one_post', 2],
  [4, 'small', 1],
  ['2', 'small', 1],
] as const)('an older setting of %j ElevenLabs tries is %s', (tries, fixCap, triesNow) => {
  expect(fixCapFromElevenLabsTries(tries)).toBe(fixCap)
  expect(elevenLabsTriesOf(fixCap)).toBe(triesNow)
})
