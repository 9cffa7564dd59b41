import { expect, test } from 'vitest'
import { torture } from './torture.ts'
import { HARM } from './torture-figures.ts'

test('no money, file, Post or process comes to harm, whatever happens to a making', async () => {
  const harm: string[] = []
  const figures = await torture({
    rounds: 2,
    seed: 8,
    atOnce: 2,
    cruelStarts: 2,
    say: line => harm.push(line),
  })
  expect(harm).toEqual([])
  expect(Object.entries(figures).filter(([name, count]) => name in HARM && count > 0)).toEqual([])
  expect(figures.kills).toBeGreaterThan(0)
}, 180_000)
