import { expect, test } from 'vitest'
import { cutsAtSeconds } from './cut-list.ts'

const cuts = [
  { n: 1, from: 0, to: 2.5 },
  { n: 3, from: 10, to: 12 },
]

test('a second belongs to the cut that begins with it, and to none after the end', () => {
  expect(cutsAtSeconds(cuts, [4.5, 2.5, 1, 1, 0.5, -1])).toEqual([
    'At 0.5 s the reel shows your cut 1 (file 1, 0 to 2.5 s).',
    'At 1 s the reel shows your cut 1 (file 1, 0 to 2.5 s).',
    'At 2.5 s the reel shows your cut 2 (file 3, 10 to 12 s).',
  ])
})
