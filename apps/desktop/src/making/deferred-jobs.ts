import { clamp } from '@vellora/records/core/clamp.ts'

/** The longest wait that a timer takes. */
const LONGEST_TIMER_MS = 2 ** 31 - 1

/** Jobs, by their keys, that must not be queued before a time. */
export type DeferredJobs = {
  readonly has: (key: string) => boolean
  readonly defer: (key: string, until: number) => void
  /** Lets go of each job for which the test is true. */
  readonly release: (when: (key: string, isDue: boolean) => boolean) => void
}

/** `onDue` is called when the earliest job is due; no timer runs while there is none. */
export function createDeferredJobs(now: () => number, onDue: () => void): DeferredJobs {
  const dueTimes = new Map<string, number>()
  let timer: NodeJS.Timeout | undefined

  function setTimer() {
    clearTimeout(timer)
    if (dueTimes.size === 0) return
    const waitMs = Math.min(...dueTimes.values()) - now()
    timer = setTimeout(onDue, clamp(waitMs, 0, LONGEST_TIMER_MS))
  }

  return {
    has: key => dueTimes.has(key),
    defer(key, until) {
      dueTimes.set(key, until)
      setTimer()
    },
    release(when) {
      for (const [key, until] of dueTimes) if (when(key, until <= now())) dueTimes.delete(key)
      setTimer()
    },
  }
}
