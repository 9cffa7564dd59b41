import { setTimeout as wait } from 'node:timers/promises'

/** Generous, because many Vellora may share a busy machine. Only a failing journey waits this long. */
export const PATIENCE_MS = 120_000

const BETWEEN_LOOKS_MS = 40

/** Polls until `look` returns something truthy, and returns that. `what` ends the sentence "Waited in vain for". */
export async function until<Found>(
  what: string,
  look: () => Found | false | undefined | Promise<Found | false | undefined>,
  withinMs = PATIENCE_MS,
): Promise<Found> {
  const deadline = performance.now() + withinMs
  for (;;) {
    const found = await look()
    if (found) return found
    if (performance.now() > deadline) throw new Error(`Waited in vain for ${what}.`)
    await wait(BETWEEN_LOOKS_MS)
  }
}
