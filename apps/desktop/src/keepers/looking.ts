/** How long a look that ended well counts as recent. */
export const RECENT_LOOK_MS = 15_000

export type LookingDeps = {
  /** Inspects this Computer and publishes what it finds. */
  readonly look: () => Promise<void>
  readonly failed: (error: unknown) => void
  readonly now?: () => number
}

/** When to look. Each call settles once its look has ended, and never rejects. */
export type Looking = {
  /** The first look, made once however many ask for it. */
  readonly start: () => Promise<void>
  /** Looks unless somebody is looking or has just looked: for a window that comes back on screen. */
  readonly refresh: () => Promise<void>
  /** Looks at what is there from now on: after a change of the person's own. */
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
      tellFailure(error)
    } finally {
      looking = undefined
    }
  }

  function tellFailure(error: unknown) {
    try {
      failed(error)
    } catch {
      // The look is over all the same.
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
