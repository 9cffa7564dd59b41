import { expect, test } from 'vitest'
import { torture } from './torture.ts'

test('no money, journal or process comes to harm, whatever happens to a making', async () => {
  const harm: string[] = []
  const figures = await torture({ rounds: 3, seed: 7, atOnce: 3, say: line => harm.push(line) })
  expect(harm).toEqual([])
  expect(figures).toMatchObject({ paidTwice: 0, creditsMissing: 0, neverEnded: 0 })
  expect(figures.kills).toBeGreaterThan(0)
}, 180_000)
