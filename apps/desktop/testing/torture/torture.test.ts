import { test as anyTest, expect } from 'vitest'
import { NO_SIGNALS } from '../system-gaps.ts'
import { fillServiceDisk } from './fill-service-disk.ts'
import { torture } from './torture.ts'
import { HARM, type TortureFigures } from './torture-figures.ts'

/** It finds, stops and kills processes with the tools of Linux and macOS. */
const test = anyTest.skipIf(NO_SIGNALS)
/** Ten seconds when nothing else runs; a busy machine makes the tormented calls time out, and so begins anew more often. */
const WITHIN_MS = 900_000

test(
  'no money, file, Post or process comes to harm, whatever happens to a making',
  async () => {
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
      expect(harmIn(figures)).toEqual([])
      kills = figures.kills
    }
  },
  WITHIN_MS,
)

test(
  'what the online service answered as done outlives full disks and kills',
  async () => {
    const harm: string[] = []
    const figures = await fillServiceDisk({ times: 4, seed: 5, log: line => harm.push(line) })
    expect(harm).toEqual([])
    expect(harmIn(figures)).toEqual([])
  },
  WITHIN_MS,
)

function harmIn(figures: TortureFigures) {
  return Object.entries(figures).filter(([name, count]) => name in HARM && count > 0)
}
