import { expect, test } from 'vitest'
import { createSessionKeeper } from '../../session/session-keeper.ts'
import { SESSION_CHANNELS } from '../../session/window-calls.ts'
import { askHandlers } from '../fixtures/ask-handlers.ts'
import { sessionHandlers } from './session.ts'

function handlers() {
  const vault = { get: async () => undefined, set: async () => {}, delete: async () => {} }
  // Nothing listens there, and nothing is to be asked.
  const keeper = createSessionKeeper({ baseUrl: 'http://127.0.0.1:9', vault, computerName: 'Desk' })
  return sessionHandlers(keeper)
}

test('what is no text counts as nothing typed', async () => {
  expect(await askHandlers(handlers())(SESSION_CHANNELS.signIn, { login: 7 })).toMatchObject({
    ok: false,
    failure: { kind: 'invalid', problems: [{ field: 'login' }, { field: 'password' }] },
  })
})
