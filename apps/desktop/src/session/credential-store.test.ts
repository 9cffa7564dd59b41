import { expect, onTestFinished, test, vi } from 'vitest'
import { NO_SHARED_TEMPORARY_FOLDER } from '../../testing/system-gaps.ts'
import { takeFolderLock } from '../files/folder-lock.ts'
import { lockFileOf, systemCredentialStore } from './credential-store.ts'

function computerWith({ store }: { readonly store: 'none' | 'works' | 'breaks later' }) {
  const entries = new Map<string, string>()
  let isBroken = store === 'none'
  let calls = 0
  const guarded = async <Result>(work: () => Result) => {
    calls++
    if (isBroken) throw new Error('no store')
    return work()
  }
  const lines: string[] = []
  const vault = systemCredentialStore({
    service: 'VelloraTest',
    logger: { warn: line => lines.push(line) },
    credentials: {
      read: (service, key) => guarded(() => entries.get(`${service} ${key}`)),
      write: (service, key, text) => guarded(() => void entries.set(`${service} ${key}`, text)),
      remove: (service, key) => guarded(() => void entries.delete(`${service} ${key}`)),
    },
  })
  return { vault, entries, lines, calls: () => calls, breakStore: () => (isBroken = true) }
}

test('without a credential store secrets last as long as the run, and the log says so once', async () => {
  const { vault, lines } = computerWith({ store: 'none' })
  expect(await vault.get('token')).toBeUndefined()
  await vault.set('token', 'secret')
  expect(await vault.get('token')).toBe('secret')
  await vault.delete('token')
  expect(await vault.get('token')).toBeUndefined()
  expect(lines).toEqual([expect.stringMatching(/^This computer has no credential store/)])
  expect(lines[0]).not.toContain('secret')
})

test('a sign-in asks a store that refuses it for one secret only', async () => {
  const { vault, calls } = computerWith({ store: 'none' })
  for (const name of ['computer', 'token', 'username']) await vault.set(name, name)
  expect(await vault.get('username')).toBe('username')
  expect(calls()).toBe(1)
})

test('a store that has worked and then fails is no missing store', async () => {
  const { vault, entries, lines, breakStore } = computerWith({ store: 'breaks later' })
  await vault.set('token', 'secret')
  expect([...entries]).toEqual([['VelloraTest token', '1|secret']])
  breakStore()
  await expect(vault.get('token')).rejects.toThrow('no store')
  await expect(vault.set('token', 'next')).rejects.toThrow('no store')
  await expect(vault.delete('token')).rejects.toThrow('no store')
  expect(lines).toEqual([])
})

test('renewals of one secret run one after another', async () => {
  const { vault } = computerWith({ store: 'works' })
  await vault.set('count', '0')
  const addOne = async () => {
    const count = Number(await vault.get('count'))
    await new Promise(resolve => setTimeout(resolve, 20))
    await vault.set('count', String(count + 1))
  }
  await Promise.all([1, 2, 3].map(() => vault.exclusive('count', addOne)))
  expect(await vault.get('count')).toBe('3')
})

test.skipIf(NO_SHARED_TEMPORARY_FOLDER)("another account's lock holds nobody up", async () => {
  const { vault } = computerWith({ store: 'works' })
  const settings = { staleMs: 30_000, pollMs: 10 }
  onTestFinished(await takeFolderLock(lockFileOf('VelloraTest', 'taken'), settings))
  const self = vi.spyOn(process, 'getuid').mockReturnValue(-1)
  onTestFinished(() => self.mockRestore())
  expect(await vault.exclusive('taken', async () => 'renewed')).toBe('renewed')
})

test('a lock is named after its secret, in characters that every file system takes', () => {
  expect(lockFileOf('VelloraDev', 'tool-account/higgsfield')).toMatch(
    /vellora-VelloraDev-tool-account_higgsfield\.lock$/,
  )
})
