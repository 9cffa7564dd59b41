import { setTimeout as sleep } from 'node:timers/promises'

/** The current time and a way to wait, replaceable in tests. */
export type Clock = {
  /** Resolves early, without rejecting, when the signal aborts. */
  readonly wait: (ms: number, signal: AbortSignal) => Promise<void>
  /** The wait between tries on a locked file; stopping the making does not abort it. */
  readonly waitForFile?: (ms: number) => Promise<void>
  readonly now: () => number
}

export const systemClock: Clock = {
  wait: (ms, signal) => sleep(ms, undefined, { signal }).catch(() => {}),
  waitForFile: ms => sleep(ms),
  now: Date.now,
}
