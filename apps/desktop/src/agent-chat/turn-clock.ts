/** A time limit that can be paused. */
export type TurnClock = {
  readonly pause: () => void
  readonly resume: () => void
  readonly stop: () => void
}

/** Starts running at once, and calls `onOut` when it has run for `limitMs` in all. */
export function turnClock(limitMs: number, onOut: () => void, now = () => performance.now()): TurnClock {
  let leftMs = limitMs
  let running: { readonly since: number; readonly timer: NodeJS.Timeout } | undefined
  let isOver = false

  function resume() {
    if (running || isOver) return
    running = { since: now(), timer: setTimeout(runOut, Math.max(0, leftMs)) }
  }

  function pause() {
    if (!running) return
    clearTimeout(running.timer)
    leftMs -= now() - running.since
    running = undefined
  }

  function stop() {
    pause()
    isOver = true
  }

  function runOut() {
    stop()
    onOut()
  }

  resume()
  return { pause, resume, stop }
}

/** The work's result, or `undefined` as soon as the signal aborts. The work itself goes on. */
export function untilAborted<Result>(
  work: Promise<Result>,
  signal: AbortSignal,
): Promise<Result | undefined> {
  return new Promise((resolve, reject) => {
    const giveUp = () => resolve(undefined)
    if (signal.aborted) giveUp()
    else signal.addEventListener('abort', giveUp, { once: true })
    work.then(resolve, reject).finally(() => signal.removeEventListener('abort', giveUp))
  })
}
