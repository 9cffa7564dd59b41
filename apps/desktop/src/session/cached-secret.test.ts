import { expect, test, vi } from 'vitest'
import { withCachedSecret } from './cached-secret.ts'
import type { SecretStore } from './chunked-credential-store.ts'

test('a secret is read once, until it is changed, removed or was not found', async () => {
  const kept = new Map<string, string>()
  const get = vi.fn(async (name: string) => kept.get(name))
  const store = withCachedSecret(
    {
      get,
      set: async (name, value) => void kept.set(name, value),
      delete: async name => void kept.delete(name),
    },
    'token',
  )
  const readTwice = async () => [
    ...(await Promise.all([store.get('token'), store.get('token')])),
    get.mock.calls.length,
  ]

  expect(await readTwice()).toEqual([undefined, undefined, 1])
  await store.set('token', 'first')
  expect(await readTwice()).toEqual(['first', 'first', 2])
  expect(await readTwice()).toEqual(['first', 'first', 2])
  await store.set('token', 'second')
  expect(await readTwice()).toEqual(['second', 'second', 3])
  await store.delete('token')
  expect(await readTwice()).toEqual([undefined, undefined, 4])

  get.mockRejectedValueOnce(new Error('locked'))
  await expect(store.get('token')).rejects.toThrow('locked')
  expect(await store.get('token')).toBeUndefined()
})

test('a read that a change overtakes is not remembered', async () => {
  const old = Promise.withResolvers<string>()
  const get = vi.fn(async () => 'new').mockReturnValueOnce(old.promise)
  const store = withCachedSecret<SecretStore>({ get, set: async () => {}, delete: async () => {} }, 'token')
  const early = store.get('token')
  await store.set('token', 'new')
  old.resolve('old')
  expect([await early, await store.get('token')]).toEqual(['old', 'new'])
})
