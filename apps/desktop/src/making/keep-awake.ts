import type { PowerCalls } from '../runtime/runtime.ts'

/** Keeps the computer awake from `start` to `stop`. Both may be called any number of times. */
export type SleepBlocker = {
  /** A failure may also show only later. */
  readonly start: (onFailure: (error: unknown) => void) => void
  readonly stop: () => void
}

export function keepAwake(power: PowerCalls): SleepBlocker {
  let blocker: number | undefined
  return {
    start(onFailure) {
      blocker ??= power.start('prevent-app-suspension', onFailure)
    },
    stop() {
      if (blocker !== undefined) power.stop(blocker)
      blocker = undefined
    },
  }
}
