import { lstat } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { withFileLock } from '../files/folder-lock.ts'
import type { CredentialCalls } from '../runtime/runtime.ts'
import { chunkedCredentialStore, type SecretStore } from './chunked-credential-store.ts'
import { type ReplacedSecret, runLongSecrets } from './run-long-secrets.ts'

/** The application's secrets, in the operating system's credential store. Every process opens the same one. */
export type CredentialVault = SecretStore & {
  /** Runs work that reads a secret and stores it anew, one process at a time. */
  readonly exclusive: <Result>(name: string, work: () => Promise<Result>) => Promise<Result>
}

export type CredentialStoreDeps = {
  readonly credentials: CredentialCalls
  /** Told once when this computer has no credential store. */
  readonly logger: { readonly warn: (line: string) => void }
  readonly service?: string
  /** Where secrets are held on a computer without a store. A making process is handed the main process's. */
  readonly heldInMemory?: Map<string, string>
  readonly onHeldReplaced?: (secret: ReplacedSecret) => void
}

export const CREDENTIAL_SERVICE = 'Vellora'

export function systemCredentialStore({
  credentials,
  logger,
  service = CREDENTIAL_SERVICE,
  heldInMemory,
  onHeldReplaced,
}: CredentialStoreDeps): CredentialVault {
  const store = chunkedCredentialStore({
    read: key => credentials.read(service, key),
    write: (key, text) => credentials.write(service, key, text),
    remove: key => credentials.remove(service, key),
  })
  return {
    ...runLongSecrets(store, line => logger.warn(line), heldInMemory, onHeldReplaced),
    exclusive(name, work) {
      const lock = lockFileOf(service, name)
      return withFileLock(lock, work, { afterLookingAtLock: () => holdToOwnLock(lock) })
    },
  }
}

/** Where processes take turns at one secret. */
export function lockFileOf(service: string, name: string): string {
  return join(tmpdir(), `vellora-${service}-${name}.lock`.replace(/[^A-Za-z0-9._-]/g, '_'))
}

/** The temporary folder may be everybody's, and a lock that another account puts there could hold us up for good. */
async function holdToOwnLock(lock: string): Promise<void> {
  const found = await lstat(lock).catch(() => undefined)
  const self = process.getuid?.()
  if (found && self !== undefined && found.uid !== self) throw new Error(`${lock} is another account's.`)
}
