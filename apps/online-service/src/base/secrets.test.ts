import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { hashPassword, passwordMatches } from './secrets.ts'

test('files are read, and people sign in or change their password, while crowds sign up', async () => {
  const hash = await hashPassword('a long password')
  let [chosen, refused] = [0, 0]
  for (let count = 0; count < 40; count++) {
    hashPassword('another password', 'anybody').then(
      () => chosen++,
      () => refused++,
    )
  }
  await readFile(import.meta.filename)
  expect(chosen).toBeLessThan(3)
  expect(await passwordMatches('a long password', hash)).toBe(true)
  await hashPassword('a new password')
  expect(chosen).toBeLessThan(6)
  expect(refused).toBe(9)
})
