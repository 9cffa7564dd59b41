import { LibraryCacheError } from '../session/library-cache-error.ts'

/** Waits; ends early, without failing, when the signal aborts. */
export type Pause = (ms: number, signal: AbortSignal) => Promise<void>

const ASK_AGAIN_AFTER_MS = [1000, 2000]

/** Asks once more after each wait, as long as that may help and nobody stopped the making. */
export async function askAgain<Answer>(
  ask: () => Promise<Answer>,
  pause: Pause,
  signal: AbortSignal,
): Promise<Answer> {
  for (const waitMs of ASK_AGAIN_AFTER_MS) {
    try {
      return await ask()
    } catch (error) {
      if (!(error instanceof LibraryCacheError && error.retryable)) throw error
      await pause(waitMs, signal)
      if (signal.aborted) throw error
    }
  }
  return ask()
}
