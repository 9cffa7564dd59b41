/** A listener that cannot break the work it follows. */
export function quietly<Told>(listener: ((told: Told) => void) | undefined): (told: Told) => void {
  return told => {
    try {
      listener?.(told)
    } catch {
      // The work goes on.
    }
  }
}
