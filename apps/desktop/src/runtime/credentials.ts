import { AsyncEntry } from '@napi-rs/keyring'
import type { CredentialCalls } from './runtime.ts'

/** The system's credential store, or its failure as it is. */
export function createCredentials(): CredentialCalls {
  return {
    read: async (service, key) => (await entry(service, key).getPassword()) ?? undefined,
    write: async (service, key, text) => entry(service, key).setPassword(text),
    remove: async (service, key) => {
      await entry(service, key).deletePassword()
    },
  }
}

/** Named outright, or Linux takes the kernel's key ring when there is no store, and forgets all at the next start. */
function entry(service: string, key: string) {
  return new AsyncEntry(service, key, { linux: { store: 'secret-service' } })
}
