import type { PowerCalls } from '../runtime/runtime.ts'

/** Keeps the computer awake from `start` to `stop`. Both may be called any number of times. */
export type SleepBlocker = { readonly start: () => void; readonly stop: () => void }

export function keepAwake(power: PowerCalls): SleepBlocker {
  let blocker: number | undefined
  return {
    start() {
      blocker ??= power.start('prevent-app-suspension')
    },
    stop() {
      if (blocker !== undefined) power.stop(blocker)
      blocker = undefined
    },
  }
}
