import { lstat } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { withFileLock } from '../files/folder-lock.ts'
import type { CredentialCalls } from '../runtime/runtime.ts'
import { chunkedCredentialStore, type SecretStore } from './chunked-credential-store.ts'
import { type ReplacedSecret, withMemoryFallback } from './memory-fallback.ts'

/** The application's secrets, in the operating system's credential store. Every process opens the same one. */
export type CredentialVault = SecretStore & {
  /** Runs work that reads a secret and stores it anew, one process at a time. */
  readonly exclusive: <Result>(name: string, work: () => Promise<Result>) => Promise<Result>
}

export type CredentialStoreDeps = {
  readonly credentials: CredentialCalls
  /** Gets one warning when this computer has no credential store. */
  readonly logger: { readonly warn: (line: string) => void }
  readonly service?: string
  /** The secrets of a computer without a store. A making process gets the main process's. */
  readonly secretsInMemory?: Map<string, string>
  readonly onSecretReplaced?: (secret: ReplacedSecret) => void
}

export const CREDENTIAL_SERVICE = 'Vellora'

export function systemCredentialStore({
  credentials,
  logger,
  service = CREDENTIAL_SERVICE,
  secretsInMemory,
  onSecretReplaced,
}: CredentialStoreDeps): CredentialVault {
  const store = chunkedCredentialStore({
    read: key => credentials.read(service, key),
    write: (key, text) => credentials.write(service, key, text),
    remove: key => credentials.remove(service, key),
  })
  return {
    ...withMemoryFallback(store, line => logger.warn(line), secretsInMemory, onSecretReplaced),
    exclusive(name, work) {
      const lock = lockFileOf(service, name)
      return withFileLock(lock, work, { afterLookingAtLock: () => checkOwnLock(lock) })
    },
  }
}

/** Where processes take turns at one secret. */
export function lockFileOf(service: string, name: string): string {
  return join(tmpdir(), `vellora-${service}-${name}.lock`.replace(/[^A-Za-z0-9._-]/g, '_'))
}

/** The temporary folder may be everybody's, and a lock that another account puts there could block us for good. */
async function checkOwnLock(lock: string): Promise<void> {
  const found = await lstat(lock).catch(() => undefined)
  const self = process.getuid?.()
  if (found && self !== undefined && found.uid !== self) throw new Error(`${lock} is another account's.`)
}
