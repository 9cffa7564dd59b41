/*
 * Tests the renewal of stored sign-ins against a local token server and a credential store kept in
 * a `Map`. Each test builds its own store through `signedIn`, which matters because the renewal
 * code remembers running and unsaved renewals by store object. The store has no `exclusive`, so
 * what is tested is the sharing within one process.
 */
import { expect, test } from 'vitest'
import { startTestService, type TestAnswer } from '../session/fixtures/test-service.ts'
import type { ToolAccountRecord } from './accounts.ts'
import { currentSignIn, type SignInStore, signInTokens, wasRenewalFailure } from './sign-in-renewal.ts'
import { parseStoredSignIn, type StoredSignIn, signInFromTokenResponse, signInKey } from './stored-sign-in.ts'

const ACCOUNT: ToolAccountRecord = {
  id: 'higgsfield',
  name: 'Higgsfield',
  mcpUrl: 'https://tool.example/mcp',
  scopes: [],
}
const KEY = signInKey(ACCOUNT)
const RENEWED = { access_token: 'new', refresh_token: 'r2', expires_in: 3600 }

/**
 * The sign-in ends in 90 seconds, which the tests count on being within the default margin, so
 * renewal is due at once. A stored token endpoint spares them the discovery.
 */
async function signedIn(answer: () => TestAnswer | Promise<TestAnswer>) {
  const server = await startTestService(answer)
  const signIn: StoredSignIn = {
    accessToken: 'old',
    refreshToken: 'r1',
    expiresAt: Date.now() + 90_000,
    clientId: 'c',
    tokenEndpoint: `${server.address}/token`,
  }
  const stored = new Map([[KEY, JSON.stringify(signIn)]])
  let refusals = 0
  const store: SignInStore = {
    get: async key => stored.get(key),
    async set(key, value) {
      // After `refuse(3)` the next three writes count down to 2, 1 and 0 and throw; the fourth
      // reaches -1 and is stored.
      refusals -= 1
      if (refusals >= 0) throw new Error('locked')
      stored.set(key, value)
    },
  }
  const refuse = (times: number) => {
    refusals = times
  }
  return { server, signIn, store, stored, refuse, kept: () => parseStoredSignIn(stored.get(KEY) ?? '') }
}

test('a sign-in that ends soon is renewed once for all who ask', async () => {
  const { server, signIn, store, kept } = await signedIn(() => ({ status: 200, json: RENEWED }))
  const tokens = signInTokens(ACCOUNT, store, signIn)
  const [one, other, token] = await Promise.all([
    currentSignIn(ACCOUNT, store),
    currentSignIn(ACCOUNT, store),
    tokens.current(),
  ])
  expect([one?.accessToken, other, token]).toEqual(['new', one, 'new'])
  // One request for three askers.
  expect(server.calls.map(({ text }) => text)).toEqual([
    'grant_type=refresh_token&refresh_token=r1&client_id=c&resource=https%3A%2F%2Ftool.example%2Fmcp',
  ])
  expect(kept()).toMatchObject({ accessToken: 'new', refreshToken: 'r2', clientId: 'c' })
  // Refusing `new` causes another renewal, but the server hands out `new` again, which is no other
  // token.
  expect(await tokens.renew('new')).toBeUndefined()
})

test('a renewed sign-in that the credential store will not take is used, and written later', async () => {
  const { server, store, refuse, kept } = await signedIn(() => ({ status: 200, json: RENEWED }))
  // As many as `keep` tries in one go, so the first call leaves the old sign-in stored. The next
  // call's first write succeeds without asking the server again.
  refuse(3)
  expect((await currentSignIn(ACCOUNT, store))?.accessToken).toBe('new')
  expect(kept()?.accessToken).toBe('old')
  expect((await currentSignIn(ACCOUNT, store))?.accessToken).toBe('new')
  expect([kept()?.refreshToken, server.calls.length]).toEqual(['r2', 1])
})

// An ending needs both a known code and a status that does not mean busy. An unusable token answer
// with status 200 is a failure that may pass, so the old refresh token stays.
test.each([
  [400, { error: 'invalid_grant' }, 'ended'],
  [400, { error: 'sorry' }, 'kept'],
  [503, { error: 'invalid_grant' }, 'kept'],
  [200, { access_token: 'n', token_type: 'mac' }, 'kept'],
])('a renewal answered %i %j leaves the sign-in %s', async (status, json, left) => {
  const { store, kept } = await signedIn(() => ({ status, json }))
  const renewed = await currentSignIn(ACCOUNT, store).catch((error: unknown) => error)
  expect(wasRenewalFailure(renewed)).toBe(left === 'kept')
  expect(kept()?.refreshToken).toBe(left === 'kept' ? 'r1' : undefined)
})

test('who signs out during a renewal stays signed out', async () => {
  // Signs out while the server is still answering; the second read after the trade must notice it.
  const { store, stored } = await signedIn(() => {
    stored.delete(KEY)
    return { status: 200, json: RENEWED }
  })
  expect([await currentSignIn(ACCOUNT, store), stored.size]).toEqual([undefined, 0])
})

test('half a sign-in is none, and an end that is no number is no end', () => {
  expect(parseStoredSignIn('{"accessToken": "a", "refreshToken": ""}')).toBeUndefined()
  // The token type is matched without regard to case, and an `expires_in` given as text is
  // ignored.
  expect(signInFromTokenResponse({ access_token: 'a', token_type: 'BEARER', expires_in: '3600' }, 0)).toEqual(
    {
      accessToken: 'a',
    },
  )
})
