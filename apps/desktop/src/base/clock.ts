import { setTimeout as sleep } from 'node:timers/promises'

/** The time, and how the runner waits for it. */
export type Clock = {
  /** Ends at once, without failing, when the signal aborts. */
  readonly wait: (ms: number, signal: AbortSignal) => Promise<void>
  /** Waits whether or not the making is stopped. */
  readonly waitForFile?: (ms: number) => Promise<void>
  readonly now: () => number
}

export const systemClock: Clock = {
  wait: (ms, signal) => sleep(ms, undefined, { signal }).catch(() => {}),
  waitForFile: ms => sleep(ms),
  now: Date.now,
}
