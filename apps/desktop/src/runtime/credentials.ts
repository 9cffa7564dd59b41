import type { CredentialCalls } from './runtime.ts'

/** The system's credential store. Its errors are passed on unchanged. */
export function createCredentials(): CredentialCalls {
  return {
    read: async (service, key) => (await (await entry(service, key)).getPassword()) ?? undefined,
    write: async (service, key, text) => (await entry(service, key)).setPassword(text),
    remove: async (service, key) => {
      await (await entry(service, key)).deletePassword()
    },
  }
}

/** The store is named, or Linux would fall back to the kernel's key ring, which forgets all at the next start. */
async function entry(service: string, key: string) {
  const { AsyncEntry } = await import('@napi-rs/keyring')
  return new AsyncEntry(service, key, { linux: { store: 'secret-service' } })
}
