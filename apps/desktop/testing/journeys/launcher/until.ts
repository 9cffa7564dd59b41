import { setTimeout as wait } from 'node:timers/promises'
import { clamp } from '@vellora/records/core/clamp.ts'

/** Generous, because many Vellora may share a busy machine. Only a failing journey waits this long. */
export const PATIENCE_MS = 120_000

/** The longer it takes, the more rarely it looks, which takes time from what is waited for. */
const BETWEEN_LOOKS = { leastMs: 40, mostMs: 250, shareOfWait: 0.02 }

/** Polls until `look` returns something truthy, and returns that. `what` ends the sentence "Waited in vain for". */
export async function until<Found>(
  what: string,
  look: () => Found | false | undefined | Promise<Found | false | undefined>,
  withinMs = PATIENCE_MS,
): Promise<Found> {
  const { leastMs, mostMs, shareOfWait } = BETWEEN_LOOKS
  const startedAt = performance.now()
  for (;;) {
    const found = await look()
    if (found) return found
    const waitedMs = performance.now() - startedAt
    if (waitedMs > withinMs) throw new Error(`Waited in vain for ${what}.`)
    await wait(clamp(waitedMs * shareOfWait, leastMs, mostMs))
  }
}
