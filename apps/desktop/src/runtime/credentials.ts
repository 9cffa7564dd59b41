import type { AsyncEntry } from '@napi-rs/keyring'
import { hasCode } from '../base/error-code.ts'
import type { CredentialCalls } from './runtime.ts'

/** The system's credential store. Its errors are passed on unchanged. */
export function createCredentials(): CredentialCalls {
  /**
   * Opening one blocks the process for some 10 ms and, on Linux, connects to the store. With a connection for every
   * call, GNOME's store crashed and left later calls waiting for good, and a process with a thousand of them froze.
   */
  const entries = new Map<string, Promise<AsyncEntry>>()

  async function withEntry<Result>(
    service: string,
    key: string,
    work: (entry: AsyncEntry) => Promise<Result>,
  ): Promise<Result> {
    const name = JSON.stringify([service, key])
    const kept = entries.get(name)
    const entry = kept ?? openEntry(service, key)
    entries.set(name, entry)
    try {
      return await work(await entry)
    } catch (error) {
      if (entries.get(name) === entry) entries.delete(name)
      // The store was started anew since, and no longer knows the connection.
      if (kept && hasCode(error, 'PlatformFailure')) return withEntry(service, key, work)
      throw error
    }
  }

  return {
    read: async (service, key) => (await withEntry(service, key, entry => entry.getPassword())) ?? undefined,
    write: (service, key, text) => withEntry(service, key, entry => entry.setPassword(text)),
    remove: async (service, key) => {
      await withEntry(service, key, entry => entry.deletePassword())
    },
  }
}

/** The store is named, or Linux would fall back to the kernel's key ring, which forgets all at the next start. */
async function openEntry(service: string, key: string): Promise<AsyncEntry> {
  const { AsyncEntry } = await import('@napi-rs/keyring')
  return new AsyncEntry(service, key, { linux: { store: 'secret-service' } })
}
