import type { SessionKeeper } from '../session/session-keeper.ts'

export type ReadLoopDeps = {
  readonly session: Pick<SessionKeeper, 'state' | 'onChange'>
  /**
   * One read. It gives the milliseconds until the next one, or nothing when another event will bring it. After
   * each wait it asks `hasGone`: whether the person it reads for is gone, and with them the use of an answer.
   */
  readonly read: (hasGone: () => boolean) => Promise<number | undefined>
  /** Told what a read threw, unless the person has gone. */
  readonly failed: (failure: unknown) => void
  readonly retryAfterMs: number
  /** A person signed in; their first read follows. */
  readonly signedIn?: () => void
  /** The person signed out or the loop was stopped: closes what is held for them. */
  readonly letGo?: () => void
  /** Comes after `letGo`, but not when the loop was stopped. */
  readonly signedOut?: () => void
}

export type ReadLoop = {
  /** Settles once a read that began after this call has ended. With nobody signed in there is none. */
  readonly refresh: () => Promise<void>
  readonly isActive: () => boolean
  /** Gives a test that says, from then on, whether the person signed in now has gone. */
  readonly watch: () => () => boolean
  readonly stop: () => void
}

/**
 * Reads for the signed-in person: as they sign in, each time the session is confirmed, when asked, and by the
 * clock. One read at a time; what is asked meanwhile becomes a single further read.
 */
export function createReadLoop({
  session,
  read,
  failed,
  retryAfterMs,
  signedIn,
  letGo,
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
    const hasGone = watch()
    const waitMs = await read(hasGone).catch((failure: unknown) => {
      if (!hasGone()) failed(failure)
      return retryAfterMs
    })
    if (hasGone() || waitMs === undefined) return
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
    // Begun a moment later, so that a keeper may start its loop before all of itself is there.
    reading ??= Promise.resolve().then(readUntilCurrent)
    return reading
  }

  function end() {
    if (!isActive) return
    isActive = false
    epoch++
    readAgain = false
    clearTimeout(timer)
    letGo?.()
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
