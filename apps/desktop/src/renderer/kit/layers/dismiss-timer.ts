/** Long enough to read two lines and reach for the toast. */
export const DISMISS_AFTER_MS = 6000

/** So many timers run one after another: a frozen window or a sleeping computer then uses up one, not the whole time. */
const PIECES = 12

export type PauseReason = 'pointer' | 'focus'

export type DismissTimer = {
  readonly start: (onTime: () => void) => void
  readonly stop: () => void
  /** The time begins anew. */
  readonly renew: () => void
  /** Stops the time until every pause is resumed; then it begins anew. */
  readonly pause: (by: PauseReason) => void
  readonly resume: (by: PauseReason) => void
  readonly clearPauses: () => void
}

export function createDismissTimer(): DismissTimer {
  const pauses = new Set<PauseReason>()
  let timer: ReturnType<typeof setTimeout> | undefined
  let waiting: (() => void) | undefined

  function run() {
    clearTimeout(timer)
    if (waiting && pauses.size === 0) count(PIECES)
  }

  function count(left: number) {
    timer = setTimeout(() => (left > 1 ? count(left - 1) : end()), DISMISS_AFTER_MS / PIECES)
  }

  function end() {
    const onTime = waiting
    waiting = undefined
    onTime?.()
  }

  return {
    start: onTime => {
      waiting = onTime
      run()
    },
    stop: () => {
      waiting = undefined
      run()
    },
    renew: run,
    pause: by => {
      if (pauses.has(by)) return
      pauses.add(by)
      run()
    },
    resume: by => {
      if (pauses.delete(by)) run()
    },
    clearPauses: () => pauses.clear(),
  }
}
