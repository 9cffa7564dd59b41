import type { CredentialVault } from '../../src/session/credential-store.ts'

/** A credential store over a map, for one process. */
export function memoryVault(secrets = new Map<string, string>()): CredentialVault {
  return {
    get: async name => secrets.get(name),
    set: async (name, value) => void secrets.set(name, value),
    delete: async name => void secrets.delete(name),
    exclusive: (_, work) => work(),
  }
}
