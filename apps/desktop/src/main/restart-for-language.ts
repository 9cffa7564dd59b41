import { setTimeout as wait } from 'node:timers/promises'

/** Long enough for the window to show that its choice was taken. */
const RESTART_AFTER_MS = 600

/** Returns a function that restarts the application after its window language has changed. */
export function restartForLanguage(restart: () => void, afterMs = RESTART_AFTER_MS): () => Promise<void> {
  return async () => {
    await wait(afterMs)
    restart()
  }
}
