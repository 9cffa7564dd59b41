import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { hashPassword, passwordMatches } from './secrets.ts'

test('files are read, and people sign in, while many others choose a password', async () => {
  const hash = await hashPassword('a long password')
  let chosen = 0
  const others = Array.from({ length: 20 }, async () => {
    await hashPassword('another password')
    chosen++
  })
  await readFile(import.meta.filename)
  expect(chosen).toBeLessThan(3)
  expect(await passwordMatches('a long password', hash)).toBe(true)
  expect(chosen).toBeLessThan(6)
  await Promise.all(others)
})
