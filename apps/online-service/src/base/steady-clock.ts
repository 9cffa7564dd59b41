import { uptime } from 'node:os'
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@vellora/records/core/calendar-days.ts'

/** How far a clock is put right every day. */
const ORDINARY_MS = 2 * MINUTE_MS
/** A clock that is wrong is mostly put right within minutes. */
const LASTS_MS = 30 * MINUTE_MS
/** A computer may start with a clock that is behind, and puts it right once it is online. */
const PUT_RIGHT_MS = 10 * MINUTE_MS

type SteadyClockParts = {
  readonly clock?: () => number
  /** How long this computer has run, sleep included. */
  readonly uptimeMs?: () => number
  /** Something happened at this time already, so any clock that says less is wrong. */
  readonly atLeast?: number
  readonly log?: (line: string) => void
}

/**
 * The time of day. When the clock jumps ahead, it goes on by the time that really passed, until the jump has lasted: what
 * was published or let expire by a wrong clock can't be taken back.
 */
export function createSteadyClock({
  clock = Date.now,
  uptimeMs = () => uptime() * 1000,
  atLeast = 0,
  log = console.error,
}: SteadyClockParts = {}): () => number {
  /** When this computer was started, by its clock. Only a change of the clock changes it. */
  let startedAt = clock() - uptimeMs()
  /** The same before the clock went back. */
  let startedBefore = startedAt
  let jump: { readonly startedAt: number; readonly since: number } | undefined
  /** A computer that ran on without sleep is not asked for its uptime, which takes longer. */
  let unslept = clock() - performance.now()

  return () => {
    const time = clock()
    if (!jump && Math.abs(time - performance.now() - unslept) < 1000) return time
    const running = uptimeMs()
    const found = time - running
    const isNear = (other: number) => Math.abs(found - other) < ORDINARY_MS
    if (jump && !isNear(jump.startedAt)) jump = undefined
    const isKnown = found < startedAt + ORDINARY_MS || isNear(startedBefore)
    const isSound = isKnown || running < PUT_RIGHT_MS || startedAt + running < atLeast
    if (!isSound) {
      if (!jump) log(jumpWords(found - startedAt))
      jump ??= { startedAt: found, since: running }
      if (running - jump.since < LASTS_MS) return startedAt + running
    }
    if (found < startedAt - ORDINARY_MS) startedBefore = startedAt
    startedAt = found
    jump = undefined
    unslept = time - performance.now()
    return time
  }
}

function jumpWords(ms: number): string {
  const [unit, unitMs] =
    ms >= 2 * DAY_MS ? ['days', DAY_MS] : ms >= 2 * HOUR_MS ? ['hours', HOUR_MS] : ['minutes', MINUTE_MS]
  return [
    `This computer's clock jumped ahead by ${Math.round(ms / Number(unitMs))} ${unit}.`,
    `The online service goes by the old time until that has lasted for ${LASTS_MS / MINUTE_MS} minutes. If the new time is right, start it again to go by it at once.`,
  ].join('\n')
}
