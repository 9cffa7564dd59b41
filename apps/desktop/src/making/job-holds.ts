import { clamp } from '@vellora/records/core/clamp.ts'

/** The longest wait that a timer takes. */
const LONGEST_TIMER_MS = 2 ** 31 - 1

/** The keys of jobs that must not be queued before a time. */
export type JobHolds = {
  readonly has: (key: string) => boolean
  readonly hold: (key: string, until: number) => void
  /** Drops each hold for which the test is true. */
  readonly release: (when: (key: string, isDue: boolean) => boolean) => void
}

/** `onDue` is called when the earliest hold is due; no timer runs while nothing is held. */
export function createJobHolds(now: () => number, onDue: () => void): JobHolds {
  const held = new Map<string, number>()
  let timer: NodeJS.Timeout | undefined

  function setTimer() {
    clearTimeout(timer)
    if (held.size === 0) return
    const waitMs = Math.min(...held.values()) - now()
    timer = setTimeout(onDue, clamp(waitMs, 0, LONGEST_TIMER_MS))
  }

  return {
    has: key => held.has(key),
    hold(key, until) {
      held.set(key, until)
      setTimer()
    },
    release(when) {
      for (const [key, until] of held) if (when(key, until <= now())) held.delete(key)
      setTimer()
    },
  }
}
