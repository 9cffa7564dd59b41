import { mkdtemp } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { SessionState } from '@vellora/records/people/session-state.ts'
import { expect, onTestFinished, test } from 'vitest'
import { jsonFile } from '../files/json-file.ts'
import { remove } from '../files/move-and-remove.ts'
import { createTypedWordsKeeper } from './typed-words-keeper.ts'

test('typed words come back to whoever typed them, and a late call touches nobody else', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'vellora-typed-'))
  onTestFinished(() => remove(folder))
  let state = signedIn('ana')
  const store = jsonFile(join(folder, 'typed-words.json'))
  const start = () => createTypedWordsKeeper({ session: { state: () => state }, store })
  const ana = start()
  await ana.keep('ana', 'idea', 'Rye')
  await ana.keep('ana', 'caption', 'Bread')
  await ana.keep('ana', 'caption', null)

  state = signedIn('ben')
  const ben = start()
  await ben.keep('ben', 'idea', 'Oats')
  await ben.keep('ana', 'idea', null)
  expect([await ben.read('ana'), await ben.read('ben')]).toMatchObject([[], [{ words: 'Oats' }]])

  state = signedIn('ana')
  expect(await start().read('ana')).toMatchObject([{ place: 'idea', words: 'Rye' }])
})

function signedIn(id: string): SessionState {
  const user = { id, username: id, email: 'a@b.c', emailConfirmedAt: null, displayName: id, photo: null }
  return { phase: 'signed_in', user, computer: { id: 'c1', name: 'Desk' } }
}
