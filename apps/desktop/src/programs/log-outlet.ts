export type LogWriter = (line: string) => void

/** A process-wide log whose lines go nowhere until it has a writer, and whose writer may fail. */
export function createLogOutlet() {
  let writer: LogWriter | undefined
  return {
    use(next: LogWriter | undefined): void {
      writer = next
    },
    log(line: string): void {
      try {
        writer?.(line)
      } catch {
        // A step does not fail over its log.
      }
    },
  }
}
