/** Tells whether a read may lack a change that was sent beside it. */
export type ChangesInFlight = {
  /** A change is sent. Returns the function to call when it has been answered. */
  readonly begin: () => () => void
  /** A read begins. Returns whether a change was in flight at any moment since. */
  readonly watch: () => () => boolean
  /** Forgets the changes that are still to be answered. Their ends must not be told any more. */
  readonly forget: () => void
}

export function createChangesInFlight(): ChangesInFlight {
  let inFlight = 0
  /** Raised as a change begins and as it ends. */
  let version = 0

  function end() {
    inFlight--
    version++
  }

  return {
    begin() {
      inFlight++
      version++
      return end
    },
    watch() {
      const before = version
      return () => inFlight > 0 || version !== before
    },
    forget() {
      inFlight = 0
    },
  }
}
