import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { hashPassword, passwordMatches } from './secrets.ts'

test('files are read, and people sign in or change their password, while crowds sign up', async () => {
  const hash = await hashPassword('a long password')
  let chosen = 0
  const others = Array.from({ length: 20 }, async () => {
    await hashPassword('another password', 'anybody')
    chosen++
  })
  const ended = Promise.allSettled(others)
  await readFile(import.meta.filename)
  expect(chosen).toBeLessThan(3)
  expect(await passwordMatches('a long password', hash)).toBe(true)
  await hashPassword('a new password')
  expect(chosen).toBeLessThan(6)
  expect((await ended).filter(({ status }) => status === 'rejected')).toHaveLength(9)
})
