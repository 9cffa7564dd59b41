import type { ChildProcess } from 'node:child_process'
import { setTimeout as wait } from 'node:timers/promises'
import type { PaidTools } from '../stand-ins/paid-tools/paid-tools.ts'
import type { Fault } from '../stand-ins/paid-tools/shop.ts'
import type { SmallDisk } from './small-disk.ts'
import { OUTAGES, type TorturedService } from './start-tortured-service.ts'

/** Returns a whole number from 0 to below the given one. */
export type Random = (below: number) => number
export type Torment = 'kills' | 'fullDisks' | 'timesAway' | 'outages'

/** What a making needs from around it. */
export type Surroundings = {
  readonly disk: SmallDisk
  readonly shop: PaidTools
  readonly online: TorturedService
}

/** A making under way, whose steps can be waited for. */
export type TormentedMaking = {
  readonly process: ChildProcess
  /** How many it has to make at the least. */
  readonly stepsLeft: number
  /** Returns once it begins its next step but so many, or is over. */
  readonly stepBegins: (butSoMany: number) => Promise<void>
}

/** A step that nothing disturbs takes about so long. */
const STEP_MS = 250
const FAULTS: readonly Fault[] = [
  'lost',
  'late',
  'twice',
  'broken',
  'refused',
  'unpaid',
  'busy',
  'signed_out',
]
const CALLS = [
  'creative_generate_speech',
  'generate_image_batch',
  'price',
  'balance',
  'jobs_wait',
  'creative_get_flow_run_status',
  'POST /v3/videos',
  'GET /v3/videos/:id',
  'GET /v3/users/me',
]

/** Has the next calls of the paid tools go wrong, every other time, and says how many. */
export function misbehave(shop: PaidTools, random: Random): number {
  const count = random(2) * random(6)
  for (let fault = 0; fault < count; fault += 1) {
    shop.fail(CALLS[random(CALLS.length)] ?? '', FAULTS[random(FAULTS.length)] ?? 'lost')
  }
  return count
}

/** Kills a making, fills its disk and takes its services away, each during a step of its own and only now and then. */
export function torment(
  making: TormentedMaking,
  { disk, shop, online }: Surroundings,
  random: Random,
  onTorment: (torment: Torment) => void,
): readonly Promise<void>[] {
  const { process, stepsLeft, stepBegins } = making
  async function during(step: number, ms: number, name: Torment, happens: () => unknown) {
    await stepBegins(step)
    await wait(ms)
    if (isOver(process)) return
    onTorment(name)
    await happens()
  }
  // Early steps more often: many a making fails before its last ones.
  const strike = (name: Torment, happens: () => unknown) =>
    during(random(1 + random(stepsLeft)), random(STEP_MS), name, happens)

  const torments = []
  if (random(4) > 0) torments.push(strike('kills', () => process.kill('SIGKILL')))
  if (random(4) === 0) torments.push(strike('timesAway', () => shop.goAway(random(600))))
  if (random(2) === 0) {
    const outage = OUTAGES[random(OUTAGES.length)] ?? 'SIGKILL'
    torments.push(strike('outages', () => online.goAway(outage, random(600))))
  }
  if (random(3) === 0) {
    const full = async () => {
      disk.fill(process.pid)
      await wait(random(400))
      disk.free(process.pid)
    }
    torments.push(strike('fullDisks', full))
  }
  return torments
}

export function isOver({ exitCode, signalCode }: ChildProcess): boolean {
  return exitCode !== null || signalCode !== null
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
