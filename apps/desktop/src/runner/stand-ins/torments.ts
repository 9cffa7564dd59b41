import type { ChildProcess } from 'node:child_process'
import { setTimeout as wait } from 'node:timers/promises'
import type { Fault } from './paid-tool.ts'
import type { SmallDisk } from './small-disk.ts'
import type { PaidToolStandIn } from './start-paid-tool.ts'

/** Gives a whole number from 0 on. */
export type Random = (below: number) => number
export type Torment = 'kills' | 'fullDisks' | 'timesAway'

/** A making that nothing disturbs takes about so long. */
const MAKING_MS = 1600
const FAULTS: readonly Fault[] = ['lost', 'late', 'twice', 'broken', 'refused', 'busy']
const CALLS = [
  'creative_generate_speech',
  'generate_image_batch',
  'price',
  'balance',
  'jobs_wait',
  'creative_get_flow_run_status',
]

/** Has the next calls of the paid tools go wrong, and says how many. */
export function misbehave(shop: PaidToolStandIn, random: Random): number {
  const count = random(4)
  for (let fault = 0; fault < count; fault += 1) {
    shop.fail(CALLS[random(CALLS.length)] ?? '', FAULTS[random(FAULTS.length)] ?? 'lost')
  }
  return count
}

/** Kills a making, fills its disk and takes its tools away, each at its own moment and only now and then. */
export function torment(
  { process: making, begun }: { readonly process: ChildProcess; readonly begun: Promise<unknown> },
  { disk, shop }: { readonly disk: SmallDisk; readonly shop: PaidToolStandIn },
  random: Random,
  tell: (torment: Torment) => void,
): readonly Promise<void>[] {
  const isOver = () => making.exitCode !== null || making.signalCode !== null
  async function at(ms: number, name: Torment, happens: () => unknown) {
    await begun
    await wait(ms)
    if (isOver()) return
    tell(name)
    await happens()
  }
  const torments = []
  if (random(4) > 0) torments.push(at(random(MAKING_MS), 'kills', () => making.kill('SIGKILL')))
  if (random(4) === 0) torments.push(at(random(MAKING_MS), 'timesAway', () => shop.goAway(random(600))))
  if (random(3) === 0) {
    const full = async () => {
      disk.fill(making.pid ?? 0)
      await wait(random(400))
      disk.free(making.pid ?? 0)
    }
    torments.push(at(random(MAKING_MS), 'fullDisks', full))
  }
  return torments
}

/** Numbers that a seed gives again in the same order. */
export function randomFrom(seed: number): Random {
  let state = seed
  return below => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), state | 1)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)
    return ((mixed ^ (mixed >>> 14)) >>> 0) % below
  }
}
