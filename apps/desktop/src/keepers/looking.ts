/** How long after a successful look `refresh` does nothing. */
export const RECENT_LOOK_MS = 15_000

export type LookingDeps = {
  /** Inspects this Computer and publishes what it finds. */
  readonly look: () => Promise<void>
  readonly failed: (error: unknown) => void
  readonly now?: () => number
}

/** Schedules looks (scans of this Computer). Each call resolves when its look has ended, and never rejects. */
export type Looking = {
  /** Runs the first look; later calls share it. */
  readonly start: () => Promise<void>
  /** Looks unless a look is running or recent: for a window that comes back on screen. */
  readonly refresh: () => Promise<void>
  /** Forces a look that starts after this call: for when the person has just changed something. */
  readonly rescan: () => Promise<void>
}

export function createLooking({ look, failed, now = Date.now }: LookingDeps): Looking {
  let looking: Promise<void> | undefined
  let queued: Promise<void> | undefined
  let starting: Promise<void> | undefined
  let lookEndedAt: number | undefined

  async function lookOnce() {
    try {
      await look()
      lookEndedAt = now()
    } catch (error) {
      reportFailure(error)
    } finally {
      looking = undefined
    }
  }

  function reportFailure(error: unknown) {
    try {
      failed(error)
    } catch {
      // A failing error handler must not make the look reject.
    }
  }

  function lookNow(): Promise<void> {
    looking ??= Promise.resolve().then(lookOnce)
    return looking
  }

  async function refresh() {
    // The clock may have been set back since.
    const isRecent = lookEndedAt !== undefined && Math.abs(now() - lookEndedAt) < RECENT_LOOK_MS
    if (looking || !isRecent) await lookNow()
  }

  function rescan(): Promise<void> {
    if (!looking) return lookNow()
    queued ??= looking.then(() => {
      queued = undefined
      return lookNow()
    })
    return queued
  }

  return {
    start: () => {
      starting ??= refresh()
      return starting
    },
    refresh,
    rescan,
  }
}
