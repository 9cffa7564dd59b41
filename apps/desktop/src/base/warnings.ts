/** What a keeper writes to. `FileLogger` is one. */
export type WarningLog = { readonly warn: (line: string) => void }

export type Warnings = {
  readonly warn: (line: string) => void
  /** Leaves out a line that repeats the last one given here. */
  readonly warnIfChanged: (line: string) => void
  /** The trouble is over: the same line is news again. */
  readonly forget: () => void
}

/** A keeper's warnings. A log that fails does the keeper no harm. */
export function createWarnings(log: WarningLog | undefined): Warnings {
  let lastNews: string | undefined

  function warn(line: string) {
    try {
      log?.warn(line)
    } catch {
      // Nobody is left to tell.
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
