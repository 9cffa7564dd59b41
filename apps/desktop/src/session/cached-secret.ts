import type { SecretStore } from './chunked-credential-store.ts'

/**
 * Caches one secret, so that frequent reads don't wait for the credential store. Only for a secret that no other
 * process changes while this one goes on running.
 */
export function withCachedSecret<Store extends SecretStore>(store: Store, name: string): Store {
  let reading: Promise<string | undefined> | undefined

  function readOnce(): Promise<string | undefined> {
    const forgetUnlessFound = (value?: string) => {
      if (value === undefined && reading === mine) reading = undefined
    }
    const mine = store.get(name)
    reading = mine
    mine.then(forgetUnlessFound, () => forgetUnlessFound())
    return mine
  }

  /** A read that began before the change, or during it, may give the old value. */
  async function changing(changed: string, change: () => Promise<void>) {
    if (changed === name) reading = undefined
    try {
      await change()
    } finally {
      if (changed === name) reading = undefined
    }
  }

  return {
    ...store,
    get: asked => (asked === name ? (reading ?? readOnce()) : store.get(asked)),
    set: (changed, value) => changing(changed, () => store.set(changed, value)),
    delete: changed => changing(changed, () => store.delete(changed)),
  }
}
