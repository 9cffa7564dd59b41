import { constants, setPriority } from 'node:os'

/** Lowers this process's priority, and so that of all it starts. False when the system refuses. */
export function yieldToTheWindow(): boolean {
  try {
    setPriority(constants.priority.PRIORITY_BELOW_NORMAL)
    return true
  } catch {
    return false
  }
}
