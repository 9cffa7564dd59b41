import type { AsyncEntry } from '@napi-rs/keyring'
import { hasCode } from '../base/error-code.ts'
import { createSerialQueue } from '../base/serial-queue.ts'
import type { DesktopRuntime } from './runtime.ts'

export type Credentials = DesktopRuntime['credentials'] & {
  /** Whether a call is under way. A locked store's lasts until a person types its password. */
  readonly areBusy: () => boolean
}

type Work<Result> = (entry: AsyncEntry) => Promise<Result>

/** The system's credential store. Its errors are passed on unchanged. */
export function createCredentials(): Credentials {
  /**
   * Opening one blocks the process for some 10 ms and, on Linux, connects to the store. With a connection for every
   * call, GNOME's store crashed, and a process with a thousand of them froze.
   */
  const opened = new Map<string, AsyncEntry>()
  /** While a locked store asks for its password, a second call would wait for good, and hold up all work on files. */
  const inTurn = createSerialQueue()
  let isBusy = false
  let refusal: { readonly error: unknown; readonly at: number } | undefined

  function withEntry<Result>(service: string, key: string, work: Work<Result>): Promise<Result> {
    const askedAt = performance.now()
    return inTurn(async () => {
      // One dismissed prompt answers everybody who was waiting for it.
      if (refusal && askedAt < refusal.at) throw refusal.error
      isBusy = true
      try {
        return await inEntry(service, key, work)
      } catch (error) {
        if (hasCode(error, 'NoStorageAccess')) refusal = { error, at: performance.now() }
        throw error
      } finally {
        isBusy = false
      }
    })
  }

  async function inEntry<Result>(service: string, key: string, work: Work<Result>): Promise<Result> {
    const name = JSON.stringify([service, key])
    const known = opened.get(name)
    try {
      if (known) return await work(known)
    } catch (error) {
      // A store that was started anew no longer knows the connection.
      if (!hasCode(error, 'PlatformFailure')) throw error
    }
    const entry = await openEntry(service, key)
    opened.set(name, entry)
    return work(entry)
  }

  return {
    async read(service, key) {
      const text = await withEntry(service, key, entry => entry.getPassword())
      // Only a text proves that the store is open: a locked one answers too for an entry that it lacks.
      if (typeof text === 'string') refusal = undefined
      return text ?? undefined
    },
    async write(service, key, text) {
      await withEntry(service, key, entry => entry.setPassword(text))
      refusal = undefined
    },
    remove: async (service, key) => {
      await withEntry(service, key, entry => entry.deletePassword())
    },
    areBusy: () => isBusy,
    isRefused: () => refusal !== undefined,
  }
}

/** The store is named, or Linux would fall back to the kernel's key ring, which forgets all at the next start. */
async function openEntry(service: string, key: string): Promise<AsyncEntry> {
  const { AsyncEntry } = await import('@napi-rs/keyring')
  return new AsyncEntry(service, key, { linux: { store: 'secret-service' } })
}
