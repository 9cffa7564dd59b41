import type { RunState } from './run-state.ts'
import type { RunResult } from './run-types.ts'

/** A run's result, with the fix that waits for a person. Not ok, unless it says so. */
export function runEnd(run: RunState, result: Partial<RunResult>): RunResult {
  const { waitingFix } = run.journal()
  return { ok: false, steps: [], ...(waitingFix && { waitingFix }), ...result }
}
