import type { PowerCalls } from '../runtime/runtime.ts'

/** Both may be called any number of times. */
export type KeepAwake = { readonly hold: () => void; readonly release: () => void }

export function keepAwake(power: PowerCalls): KeepAwake {
  let blocker: number | undefined
  return {
    hold() {
      blocker ??= power.start('prevent-app-suspension')
    },
    release() {
      if (blocker !== undefined) power.stop(blocker)
      blocker = undefined
    },
  }
}
