import { setTimeout as waitFor } from 'node:timers/promises'
import { isFileLocked } from '../base/error-code.ts'

/** Does file work again after each of the waits while another program holds the file, a virus scanner perhaps. */
export async function whenUnlocked<Result>(
  work: () => Promise<Result>,
  waitsMs: readonly number[],
  signal?: AbortSignal,
  isLocked = isFileLocked,
): Promise<Result> {
  for (const waitMs of waitsMs) {
    try {
      return await work()
    } catch (error) {
      if (!isLocked(error)) throw error
      await waitFor(waitMs, undefined, { signal })
    }
  }
  return work()
}
