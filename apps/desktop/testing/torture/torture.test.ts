import { expect, test } from 'vitest'
import { torture } from './torture.ts'
import { HARM } from './torture-figures.ts'

test('no money, file, Post or process comes to harm, whatever happens to a making', async () => {
  // A making may be over before its kill strikes, so it goes on until one has.
  for (let seed = 9, kills = 0; kills === 0; seed += 1) {
    const harm: string[] = []
    const figures = await torture({
      rounds: 2,
      seed,
      atOnce: 2,
      cruelStarts: 2,
      log: line => harm.push(line),
    })
    expect(harm).toEqual([])
    expect(Object.entries(figures).filter(([name, count]) => name in HARM && count > 0)).toEqual([])
    kills = figures.kills
  }
}, 300_000)
