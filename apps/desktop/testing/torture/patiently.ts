import { setTimeout as wait } from 'node:timers/promises'
import { LibraryCacheError } from '../../src/session/library-cache-error.ts'

const MOST_TRIES = 10
const BETWEEN_MS = 50

/** Asks the online service again for as long as that may help, as whoever made a Post for hours would. */
export async function patiently<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  for (let tries = 1; ; tries += 1) {
    try {
      return await ask()
    } catch (error) {
      const mayHelp = error instanceof LibraryCacheError && error.retryable
      if (!mayHelp || tries === MOST_TRIES) throw error
      await wait(BETWEEN_MS)
    }
  }
}
