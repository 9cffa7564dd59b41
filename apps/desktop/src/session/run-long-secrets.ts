import type { SecretStore } from './chunked-credential-store.ts'
import { describeFailure } from './describe-failure.ts'

/** A held secret that was stored anew, as a renewed sign-in is. */
export type ReplacedSecret = { readonly name: string; readonly before: string; readonly value: string }

/**
 * Holds secrets in memory, until the application ends, on a computer that has no credential store. Once the store
 * has given or taken something it is there, and its failures are passed on.
 */
export function runLongSecrets(
  store: SecretStore,
  warn: (line: string) => void,
  held = new Map<string, string>(),
  onReplaced?: (secret: ReplacedSecret) => void,
): SecretStore {
  let isThere = false
  let isTold = false

  function missing(failure: unknown) {
    if (isThere) throw failure
    if (isTold) return
    isTold = true
    warn(
      `This computer has no credential store that Vellora can use, so a sign-in lasts until Vellora ends: ${describeFailure(failure)}`,
    )
  }

  return {
    async get(name) {
      if (held.has(name)) return held.get(name)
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
      try {
        await store.set(name, value)
        isThere = true
        held.delete(name)
      } catch (failure) {
        missing(failure)
        const before = held.get(name)
        held.set(name, value)
        if (before !== undefined) onReplaced?.({ name, before, value })
      }
    },

    async delete(name) {
      held.delete(name)
      await store.delete(name).catch(missing)
    },
  }
}
