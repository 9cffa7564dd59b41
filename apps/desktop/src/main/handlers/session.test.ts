import { expect, test } from 'vitest'
import { SESSION_CHANNELS } from '../../session/channels.ts'
import { createSessionKeeper } from '../../session/session-keeper.ts'
import { sessionHandlers } from './session.ts'

const PAGE = 'https://app.localhost/index.html'
const OWN_PAGE = { frameAddress: PAGE }

function handlers() {
  const vault = { get: async () => undefined, set: async () => {}, delete: async () => {} }
  // Nothing listens there, and nothing is to be asked.
  const keeper = createSessionKeeper({ baseUrl: 'http://127.0.0.1:9', vault, computerName: 'Desk' })
  return sessionHandlers(keeper, PAGE)
}

test('nobody but the application’s own page can sign in or out', () => {
  for (const handler of Object.values(handlers())) {
    expect(() => handler({ frameAddress: 'https://elsewhere.example/' }, {})).toThrow(/own window/)
  }
})

test('what is no text counts as nothing typed', async () => {
  const signIn = handlers()[SESSION_CHANNELS.signIn]
  expect(await signIn?.(OWN_PAGE, { login: 7 })).toMatchObject({
    ok: false,
    failure: { kind: 'invalid', problems: [{ field: 'login' }, { field: 'password' }] },
  })
})
