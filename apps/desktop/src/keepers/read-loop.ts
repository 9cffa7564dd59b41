import type { SessionKeeper } from '../session/session-keeper.ts'

export type ReadLoopDeps = {
  readonly session: Pick<SessionKeeper, 'state' | 'onChange'>
  /**
   * One read. Returns the milliseconds until the next one, or `undefined` to wait for another trigger. After
   * each `await` it must check `hasSignedOut`, and drop its answer when the person has signed out meanwhile.
   */
  readonly read: (hasSignedOut: () => boolean) => Promise<number | undefined>
  /** Called with what a read threw, unless the person has signed out meanwhile. */
  readonly failed: (failure: unknown) => void
  readonly retryAfterMs: number
  /** A person signed in; their first read follows. */
  readonly signedIn?: () => void
  /** Called on sign-out and on stop, to drop what was kept for the person. */
  readonly release?: () => void
  /** Called on sign-out only, after `release`. */
  readonly signedOut?: () => void
}

export type ReadLoop = {
  /** Resolves when a read that began after this call has ended, or at once when nobody is signed in. */
  readonly refresh: () => Promise<void>
  readonly isActive: () => boolean
  /** Returns a `hasSignedOut` check for the person who is signed in now. */
  readonly watch: () => () => boolean
  readonly stop: () => void
}

/**
 * Reads for the signed-in person: at sign-in, each time the session is confirmed, on request, and on a
 * timer. One read runs at a time; requests that arrive meanwhile are coalesced into one more.
 */
export function createReadLoop({
  session,
  read,
  failed,
  retryAfterMs,
  signedIn,
  release,
  signedOut,
}: ReadLoopDeps): ReadLoop {
  let isActive = false
  let epoch = 0
  let reading: Promise<void> | undefined
  let readAgain = false
  let timer: NodeJS.Timeout | undefined

  function watch() {
    const mine = epoch
    return () => mine !== epoch
  }

  async function readOnce() {
    const hasSignedOut = watch()
    const waitMs = await read(hasSignedOut).catch((failure: unknown) => {
      if (!hasSignedOut()) failed(failure)
      return retryAfterMs
    })
    if (hasSignedOut() || waitMs === undefined) return
    clearTimeout(timer)
    timer = setTimeout(refresh, waitMs)
  }

  async function readUntilCurrent() {
    try {
      do {
        readAgain = false
        await readOnce()
      } while (readAgain)
    } finally {
      reading = undefined
    }
  }

  function refresh(): Promise<void> {
    if (!isActive) return Promise.resolve()
    readAgain = true
    // Deferred by a microtask, so that a keeper may create its loop before it has finished initialising.
    reading ??= Promise.resolve().then(readUntilCurrent)
    return reading
  }

  function end() {
    if (!isActive) return
    isActive = false
    epoch++
    readAgain = false
    clearTimeout(timer)
    release?.()
  }

  function follow() {
    const { phase } = session.state()
    if (phase === 'signed_in') {
      if (!isActive) {
        isActive = true
        signedIn?.()
      }
      void refresh()
    } else if (phase !== 'unreachable' && isActive) {
      end()
      signedOut?.()
    }
  }

  const unfollow = session.onChange(follow)
  follow()

  return {
    refresh,
    isActive: () => isActive,
    watch,
    stop() {
      unfollow()
      end()
    },
  }
}
