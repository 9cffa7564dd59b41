import crypto from 'node:crypto'
import { syncBuiltinESMExports } from 'node:module'
import { setImmediate as turn } from 'node:timers/promises'
import { expect, onTestFinished, test, vi } from 'vitest'
import { testService } from '../fixtures/test-service.ts'
import { hashPassword, passwordMatches } from './secrets.ts'

test('files are read, and people sign in or change their password, while crowds sign up', async () => {
  const hash = await hashPassword('a long password')
  const { computed, ends } = holdPasswords()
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

test('whoever sends a password many times and hangs up has one worked out, and others sign in', async () => {
  const { address, ask, join } = await testService()
  const { token } = join('noa')
  const { computed, ends } = holdPasswords()
  const hangUp = new AbortController()
  const change = () =>
    fetch(new URL('/profile/email', address), {
      method: 'PUT',
      headers: { authorization: `Bearer ${token}`, 'content-type': 'application/json' },
      body: JSON.stringify({ email: 'noa@example.com', password: 'sent again' }),
      signal: hangUp.signal,
    })
  const changes = Promise.allSettled(Array.from({ length: 10 }, change))
  await vi.waitFor(() => expect(computed).toHaveLength(1))
  hangUp.abort()
  await changes
  const signIn = ask('POST', '/sessions', {
    json: { login: 'amir', password: 'to sign in', computerName: 'Studio' },
  })
  await vi.waitFor(() => expect(computed).toContain('to sign in'))
  for (const end of ends) {
    end()
    await turn()
  }
  await signIn
  expect(computed).toEqual(['sent again', 'to sign in'])
})

/** Passwords that are worked out only once the test ends each. */
function holdPasswords() {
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
  return { computed, ends }
}
