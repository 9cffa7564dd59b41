import { HEYGEN_MAX_RUNNING } from '@vellora/records/accounts/heygen-key.ts'

export type RunningGate = {
  /** Waits for a slot, in arrival order, and returns the function that gives it back. */
  readonly acquire: (stop: AbortSignal) => Promise<() => void>
  readonly running: () => number
}

/** Limits how many HeyGen videos are ordered and not yet downloaded. */
export function runningGate(limit = HEYGEN_MAX_RUNNING): RunningGate {
  const waiting = new Set<() => void>()
  let running = 0

  function takeSlot(): () => void {
    let isTaken = true
    running += 1
    return () => {
      if (!isTaken) return
      isTaken = false
      running -= 1
      const [next] = waiting
      next?.()
    }
  }

  return {
    running: () => running,
    acquire: stop =>
      new Promise((resolve, reject) => {
        function enter() {
          waiting.delete(enter)
          stop.removeEventListener('abort', leave)
          resolve(takeSlot())
        }
        function leave() {
          waiting.delete(enter)
          reject(new Error('Making was stopped before HeyGen had room for the video.'))
        }
        if (stop.aborted) return leave()
        if (running < limit) return enter()
        waiting.add(enter)
        stop.addEventListener('abort', leave, { once: true })
      }),
  }
}
