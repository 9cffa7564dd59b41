/** The part of a logger, such as `FileLogger`, that keepers need. */
export type WarningLog = { readonly warn: (line: string) => void }

export type Warnings = {
  readonly warn: (line: string) => void
  /** Skips a line that equals the last one passed to this function. */
  readonly warnIfChanged: (line: string) => void
  /** Call when the trouble is over, so that `warnIfChanged` logs the same line again. */
  readonly forget: () => void
}

/** Wraps a log so that repeats can be skipped and a failing log never throws. */
export function createWarnings(log: WarningLog | undefined): Warnings {
  let lastNews: string | undefined

  function warn(line: string) {
    try {
      log?.warn(line)
    } catch {
      // There is nowhere to report a failure of the log itself.
    }
  }

  return {
    warn,
    warnIfChanged(line) {
      if (line === lastNews) return
      lastNews = line
      warn(line)
    },
    forget: () => {
      lastNews = undefined
    },
  }
}
