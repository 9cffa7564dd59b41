import { expect, test } from 'vitest'
import { torture } from './torture.ts'
import { HARM } from './torture-figures.ts'

test('no money, file, Post or process comes to harm, whatever happens to a making', async () => {
  const harm: string[] = []
  const figures = await torture({
    rounds: 3,
    seed: 7,
    atOnce: 3,
    cruelStarts: 3,
    say: line => harm.push(line),
  })
  expect(harm).toEqual([])
  expect(Object.entries(figures).filter(([name, count]) => name in HARM && count > 0)).toEqual([])
  expect(figures.kills).toBeGreaterThan(0)
}, 180_000)
