import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { memoryVault } from '../../testing/stand-ins/memory-vault.ts'
import {
  answerSignIn,
  type PaidTools,
  signInAnswer,
  startPaidTools,
} from '../../testing/stand-ins/paid-tools/paid-tools.ts'
import type { McpTool } from './accounts.ts'
import { connectToMcp } from './mcp-client.ts'
import { type SignInOptions, signInToToolAccount } from './sign-in.ts'
import { wasTurnedAway } from './sign-in-errors.ts'
import { currentSignIn } from './sign-in-renewal.ts'
import { loadSignIn, signInKey } from './stored-sign-in.ts'

type Browser = SignInOptions['openBrowser']

let shop: PaidTools
beforeAll(async () => {
  shop = await startPaidTools()
})
afterAll(() => shop.stop())
// A replaced `fetch` left in place would also catch the requests of the next test.
afterEach(() => vi.unstubAllGlobals())

/** A browser that comes back with other parameters; null takes one away. */
function comingBackWith(
  changes: Readonly<Record<string, string | null | undefined>>,
): (address: string) => Promise<Response> {
  return async address => {
    // Gives the address that an approved sign-in would return to, without visiting it, so the
    // parameters can still be changed before the listener sees them.
    const back = await signInAnswer(address)
    for (const [name, value] of Object.entries(changes)) {
      // `undefined` takes the parameter away as `null` does, while an empty string stays as an
      // empty parameter.
      if (typeof value !== 'string') back.searchParams.delete(name)
      else back.searchParams.set(name, value)
    }
    return fetch(back)
  }
}

/** Also holds that the earlier record stays and the port is closed. */
async function failureOf(openBrowser: Browser, more: Partial<SignInOptions> = {}) {
  const account = shop.accounts.higgsfield
  // Stored under the very key that the sign-in would write, so an overwrite shows. A sign-in that
  // succeeds by mistake fails the comparison below for the same reason.
  const secrets = new Map([[signInKey(account), 'the earlier one']])
  let redirectUri: string | null = null
  const error = await signInToToolAccount(account, {
    store: memoryVault(secrets),
    openBrowser(address) {
      // Stays null when the sign-in fails before a browser is opened, as after a refused
      // registration. The port is then unknown, and its check is skipped.
      redirectUri = new URL(address).searchParams.get('redirect_uri')
      return openBrowser(address)
    },
    ...more,
  }).catch(error => error)
  expect([...secrets.values()]).toEqual(['the earlier one'])
  if (redirectUri) await expect(fetch(redirectUri)).rejects.toThrow()
  return [error.message, wasTurnedAway(error)]
}

// The flag tells whether a client ID must be stored with the tokens: it is when Vellora had to
// register, and is not when the account record brings its own.
test.each([
  ['runway', true],
  ['canva', false],
] satisfies [McpTool, boolean][])('a sign-in to %s can be used and renewed', async (tool, registers) => {
  const account = shop.accounts[tool]
  const store = memoryVault()
  await signInToToolAccount(account, { store, openBrowser: answerSignIn })
  const first = await loadSignIn(account, store)
  expect(first?.clientId !== undefined).toBe(registers)
  // Naming the token just received as rejected must bring a different one, and the connection
  // below shows that the server takes it.
  const renewed = await currentSignIn(account, store, { rejected: first?.accessToken ?? '' })
  expect(renewed?.accessToken).not.toBe(first?.accessToken)
  await expect(connectToMcp(account, renewed?.accessToken ?? '')).resolves.toBeDefined()
})

test('stray requests and another state do not end the wait', async () => {
  const statuses: number[] = []
  await signInToToolAccount(shop.accounts.fal, {
    store: memoryVault(),
    async openBrowser(address) {
      statuses.push((await fetch(new URL('/favicon.ico', await signInAnswer(address)))).status)
      // The order counts: the unchanged answer comes last because it ends the wait. Before it, a
      // denial with a foreign state, an answer without a state and one with an empty code must
      // each get a 400 and leave the listener open.
      for (const changes of [{ state: 'other', error: 'access_denied' }, { state: null }, { code: '' }, {}]) {
        statuses.push((await comingBackWith(changes)(address)).status)
      }
    },
  })
  expect(statuses).toEqual([404, 400, 400, 400, 200])
})

// The last value tells whether the failure counts as the tool turning Vellora away. A person's own
// denial and a missing browser do not.
test.each([
  ['is denied', address => answerSignIn(address, 'deny'), /^You did not allow the sign-in/, false],
  [
    'has an error beside its code',
    comingBackWith({ error: 'invalid_client' }),
    /page could not finish/,
    true,
  ],
  [
    'comes from another issuer',
    comingBackWith({ iss: 'https://other.example' }),
    /not Higgsfield's own/,
    true,
  ],
  ['names no issuer', comingBackWith({ iss: null }), /not Higgsfield's own/, true],
  ['has a wrong code', comingBackWith({ code: 'guessed' }), /would not accept Vellora\. Try again;/, true],
  ['has no browser', () => Promise.reject(new Error('ENOENT')), /could not open your browser/, false],
] satisfies [string, Browser, RegExp, boolean][])(
  'a sign-in that %s keeps nothing',
  async (_, browser, words, mark) => {
    expect(await failureOf(browser)).toEqual([expect.stringMatching(words), mark])
  },
)

test('an abandoned sign-in ends by itself', async () => {
  // This browser opens and never comes back, so only the 50 ms limit can end the wait.
  expect(await failureOf(async () => {}, { timeoutMs: 50 })).toEqual([
    'The browser did not come back to Vellora in time. Sign in again when you are ready.',
    false,
  ])
})

test.each(['the wait', 'the code exchange'])('a sign-in stopped during %s keeps nothing', async moment => {
  const stop = new AbortController()
  const realFetch = fetch
  vi.stubGlobal('fetch', (address: string | URL, init?: RequestInit) => {
    // The request still goes through, so tokens can arrive after the stop. They must then be
    // dropped at the check just before storing.
    if (String(address).endsWith('/token')) stop.abort()
    return realFetch(address, init)
  })
  // The timer lets `openBrowser` resolve first, so the stop falls in the wait for the redirect and
  // not before it.
  const browser: Browser =
    moment === 'the wait' ? async () => void setTimeout(() => stop.abort()) : answerSignIn
  expect(await failureOf(browser, { signal: stop.signal })).toEqual(['The sign-in was stopped.', false])
})

test.each([
  ['/register', 503, {}, 'Higgsfield is busy. Try again in a minute.', false],
  ['/register', 400, {}, 'has to fix its sign-in on its side', true],
  [
    '/register',
    201,
    { client_id: 'a', token_endpoint_auth_method: 'client_secret_post' },
    'would not accept',
    true,
  ],
  ['/token', 200, { access_token: 'a', token_type: 'mac' }, 'not one this version of Vellora can use', true],
])('%s answering %i with %j', async (path, status, body, words, mark) => {
  const realFetch = fetch
  vi.stubGlobal('fetch', async (address: string | URL, init?: RequestInit) =>
    String(address).endsWith(path) ? Response.json(body, { status }) : realFetch(address, init),
  )
  expect(await failureOf(answerSignIn)).toEqual([expect.stringContaining(words), mark])
})
