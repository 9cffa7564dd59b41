type StatusOutlet = (line: string | null) => void

let outlet: StatusOutlet | undefined

/** Says where the status lines of this process go; a making process has one step running at a time. */
export function useStepStatus(next: StatusOutlet | undefined): void {
  outlet = next
}

/** Shows a line under the running step, for a long wait that its progress bar doesn't explain. Null clears it. */
export function showStepStatus(line: string | null): void {
  try {
    outlet?.(line)
  } catch {
    // A line that can't be shown holds up no step.
  }
}
