import crypto from 'node:crypto'
import { syncBuiltinESMExports } from 'node:module'
import { setImmediate as turn } from 'node:timers/promises'
import { expect, onTestFinished, test, vi } from 'vitest'
import { hashPassword, passwordMatches } from './secrets.ts'

test('files are read, and people sign in or change their password, while crowds sign up', async () => {
  const hash = await hashPassword('a long password')
  const computed: unknown[] = []
  const ends: (() => void)[] = []
  const scrypt = vi.spyOn(crypto, 'scrypt').mockImplementation((password, _salt, bytes, _cost, done) => {
    computed.push(password)
    ends.push(() => done(null, Buffer.alloc(bytes)))
  })
  syncBuiltinESMExports()
  onTestFinished(() => {
    scrypt.mockRestore()
    syncBuiltinESMExports()
  })

  const crowd = Promise.allSettled(Array.from({ length: 40 }, () => hashPassword('of a crowd', 'anybody')))
  const others = [passwordMatches('to sign in', hash), hashPassword('to change')]
  await turn()
  // Node's other two threads read files.
  expect(computed).toEqual(['of a crowd', 'to sign in'])
  for (const end of ends) {
    end()
    await turn()
  }
  expect(computed.slice(0, 4)).toEqual(['of a crowd', 'to sign in', 'to change', 'of a crowd'])
  expect((await crowd).filter(({ status }) => status === 'rejected')).toHaveLength(9)
  await Promise.all(others)
})
