import type { AsyncEntry } from '@napi-rs/keyring'
import type { CredentialCalls } from './runtime.ts'

/** The system's credential store. Its errors are passed on unchanged. */
export function createCredentials(): CredentialCalls {
  /** Opening an entry blocks the process for some 10 ms, and each request to the online service reads one. */
  const opened = new Map<string, AsyncEntry>()

  async function inEntry<Answer>(service: string, key: string, work: (entry: AsyncEntry) => Promise<Answer>) {
    const name = JSON.stringify([service, key])
    const known = opened.get(name)
    if (known) {
      try {
        return await work(known)
      } catch {
        // The store was perhaps started anew, and knows this entry no more.
        opened.delete(name)
      }
    }
    const entry = await openEntry(service, key)
    const answer = await work(entry)
    opened.set(name, entry)
    return answer
  }

  return {
    read: async (service, key) => (await inEntry(service, key, entry => entry.getPassword())) ?? undefined,
    write: (service, key, text) => inEntry(service, key, entry => entry.setPassword(text)),
    remove: async (service, key) => {
      await inEntry(service, key, entry => entry.deletePassword())
    },
  }
}

/** The store is named, or Linux would fall back to the kernel's key ring, which forgets all at the next start. */
async function openEntry(service: string, key: string): Promise<AsyncEntry> {
  const { AsyncEntry } = await import('@napi-rs/keyring')
  return new AsyncEntry(service, key, { linux: { store: 'secret-service' } })
}
