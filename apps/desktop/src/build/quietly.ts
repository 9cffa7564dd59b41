/** A listener that cannot break the work it follows. */
export function quietly<Payload>(
  listener: ((payload: Payload) => void) | undefined,
): (payload: Payload) => void {
  return payload => {
    try {
      listener?.(payload)
    } catch {
      // The work goes on.
    }
  }
}
