import type { SecretStore } from './chunked-credential-store.ts'
import { describeFailure } from './describe-failure.ts'

/** A secret in memory that got a new value, as a renewed sign-in does. */
export type ReplacedSecret = { readonly name: string; readonly before: string; readonly value: string }

/** Who has just dismissed a locked store's question is not asked again for each further secret of the same sign-in. */
const LEFT_ALONE_MS = 10_000

/**
 * Keeps secrets in memory, until the application ends, on a computer that has no credential store. A store that has
 * worked once is there, so its later failures are thrown.
 */
export function withMemoryFallback(
  store: SecretStore,
  warn: (line: string) => void,
  secrets = new Map<string, string>(),
  onReplaced?: (secret: ReplacedSecret) => void,
): SecretStore {
  let isThere = false
  let isWarned = false
  let refusedAt = Number.NEGATIVE_INFINITY

  const isLeftAlone = () => performance.now() < refusedAt + LEFT_ALONE_MS

  function missing(failure: unknown) {
    if (isThere) throw failure
    if (isWarned) return
    isWarned = true
    warn(
      `This computer has no credential store that Vellora can use, so a sign-in lasts until Vellora ends: ${describeFailure(failure)}`,
    )
  }

  function keepInMemory(name: string, value: string) {
    const before = secrets.get(name)
    secrets.set(name, value)
    if (before !== undefined) onReplaced?.({ name, before, value })
  }

  return {
    async get(name) {
      if (secrets.has(name) || isLeftAlone()) return secrets.get(name)
      try {
        const value = await store.get(name)
        if (value !== undefined) isThere = true
        return value
      } catch (failure) {
        missing(failure)
        return undefined
      }
    },

    async set(name, value) {
      if (isLeftAlone()) return keepInMemory(name, value)
      try {
        await store.set(name, value)
        isThere = true
        secrets.delete(name)
      } catch (failure) {
        missing(failure)
        refusedAt = performance.now()
        keepInMemory(name, value)
      }
    },

    async delete(name) {
      secrets.delete(name)
      await store.delete(name).catch(missing)
    },
  }
}
