/*
 * Checks order, limit and failure of `mapInParallel` with work that lasts a set number of event
 * loop turns, so no real time is involved.
 */
import { setImmediate as turn } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { mapInParallel } from './map-in-parallel.ts'

test('a few are worked on at a time, and the results keep their order', async () => {
  const running = new Set<number>()
  let most = 0
  const results = await mapInParallel([9, 1, 5, 2, 7, 3], async item => {
    running.add(item)
    most = Math.max(most, running.size)
    for (let turns = 0; turns < item; turns++) await turn()
    running.delete(item)
    return item * 2
  })
  expect(results).toEqual([18, 2, 10, 4, 14, 6])
  expect(most).toBe(4)
})

test('the first failure in order is thrown once all that was begun has ended, and nothing is begun after it', async () => {
  const ended: number[] = []
  const work = async (turns: number) => {
    for (let left = turns; left > 0; left--) await turn()
    ended.push(turns)
    throw new Error(`${turns} failed`)
  }
  // The first four begin together. When 2 fails, the others run out and neither 1 is begun; 8 ends
  // last but is thrown, being first in order.
  await expect(mapInParallel([8, 2, 4, 6, 1, 1], work)).rejects.toThrow('8 failed')
  expect(ended).toEqual([2, 4, 6, 8])
})
