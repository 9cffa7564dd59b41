import type { ToolAccount } from '@vellora/records/accounts/tool-accounts.ts'
import { expect, onTestFinished, test, vi } from 'vitest'
import { memoryVault } from '../../testing/stand-ins/memory-vault.ts'
import { answerSignIn, startPaidTools } from '../../testing/stand-ins/paid-tools/paid-tools.ts'
import { SECRET_PREFIX } from '../../testing/stand-ins/paid-tools/sign-in-server.ts'
import { paidStepSignInMarginMs } from './accounts.ts'
import { heygenClient } from './heygen-client.ts'
import { addHeygenKey, HEYGEN_VAULT_NAME } from './heygen-key.ts'
import { signInToToolAccount } from './sign-in.ts'
import { signInKey } from './stored-sign-in.ts'
import { createToolAccountKeeper } from './tool-account-keeper.ts'
import { toolAccountLook } from './tool-account-look.ts'
import { NO_BALANCES, toolBalances } from './tool-balances.ts'
import { toolPlans } from './tool-plans.ts'

/** The real readers and sign-in, before the stand-in. */
async function computer({ signedIn = false } = {}) {
  const shop = await startPaidTools()
  const secrets = signedIn ? shop.secrets() : new Map<string, string>()
  const store = { ...memoryVault(secrets) }
  const logged: string[] = []
  const opened: string[] = []
  // One store object serves the readers, the sign-in and the tests, so a spy on its `get` reaches
  // every look.
  const here = { store, accounts: shop.accounts, logger: { warn: (line: string) => logged.push(line) } }
  const balances = toolBalances(here)
  const keeper = createToolAccountKeeper({
    look: toolAccountLook({ ...here, balances, plans: toolPlans(here) }),
    async signIn(tool, signal) {
      // Only notes the address and resolves at once. The sign-in then waits at its own redirect
      // port until the test answers the page.
      const openBrowser = async (address: string) => opened.push(address)
      if (tool !== 'heygen') await signInToToolAccount(shop.accounts[tool], { store, signal, openBrowser })
    },
    signOut: id => store.delete(signInKey({ id })),
    addHeygenKey: text =>
      addHeygenKey(text, { ...here, clientFor: key => heygenClient({ key, baseUrl: shop.address }) }),
    logger: here.logger,
  })
  onTestFinished(async () => {
    await shop.stop()
    // Runs after every test that builds a computer, so a secret that slips into a warning or a
    // status fails whichever test caused it.
    expect(JSON.stringify([logged, keeper.state()])).not.toContain(SECRET_PREFIX)
  })

  async function statusOf(tool: ToolAccount) {
    // Looks again first, because a change on the server or in the store does not reach the state
    // by itself.
    await keeper.rescan()
    const state = keeper.state()
    return state.phase === 'ready' ? state.statuses[tool] : undefined
  }

  // Each call takes the oldest address off the list, so pages come in the order they were opened.
  // A test with two tabs must take the first page before it opens the second.
  const nextOpened = () => vi.waitUntil(() => opened.shift(), { timeout: 20_000 })
  return { shop, secrets, here, balances, keeper, statusOf, nextOpened }
}

test('each account shows what its tool tells, and an unchanged state is not sent again', async () => {
  const { keeper } = await computer({ signedIn: true })
  const listener = vi.fn()
  keeper.onChange(listener)
  await keeper.refresh()
  await keeper.rescan()
  const state = 'connected'
  // Two looks were asked for, but the second found the same state, so the listener hears of it
  // once.
  expect(listener).toHaveBeenCalledExactlyOnceWith({
    phase: 'ready',
    signingIn: [],
    statuses: {
      higgsfield: { state, balance: 500 },
      elevenlabs: { state },
      fal: { state },
      recraft: { state },
      runway: { state, plan: 'free' },
      canva: { state, plan: 'paid' },
      heygen: { state, balance: 25, plan: 'paid' },
    },
  })
})

type Computer = Awaited<ReturnType<typeof computer>>
const endedKey = JSON.stringify({ key: 'k', expiresAt: '2020-01-01T00:00:00.000Z' })

// Each row changes one thing before the first look. Trouble that may pass, such as a busy or
// absent server, leaves an account connected, while a refusal ends its sign-in. The same 404
// closes Canva but not Runway. A HeyGen key with a past date has ended, but one whose date is the
// number 5 is damaged and counts as signed out.
test.each([
  ['higgsfield', 'is drained', ({ shop }) => shop.setBalance('higgsfield', 0), 'out_of_credits'],
  ['higgsfield', 'is busy', ({ shop }) => shop.fail('balance', 'busy'), 'connected'],
  ['higgsfield', 'has expired tokens', ({ shop }) => shop.expireTokens('higgsfield'), 'connected'],
  ['higgsfield', 'was withdrawn', ({ shop }) => shop.withdraw('higgsfield'), 'sign_in_ended'],
  ['canva', 'answers 404', ({ shop }) => shop.fail('get-logged-in-account-details', 'closed'), 'closed'],
  ['runway', 'answers 404', ({ shop }) => shop.fail('whoami', 'closed'), 'connected'],
  ['heygen', 'is drained', ({ shop }) => shop.setBalance('heygen', 0), 'out_of_credits'],
  ['heygen', 'was withdrawn', ({ shop }) => shop.withdraw('heygen'), 'sign_in_ended'],
  ['heygen', 'is away', ({ shop }) => shop.goAway(60_000), 'connected'],
  ['heygen', 'has an ended key', ({ secrets }) => secrets.set(HEYGEN_VAULT_NAME, endedKey), 'sign_in_ended'],
  [
    'heygen',
    'is damaged',
    ({ secrets }) => secrets.set(HEYGEN_VAULT_NAME, '{"key":"k","expiresAt":5}'),
    'signed_out',
  ],
  [
    'fal',
    'cannot be read',
    ({ here }) => vi.spyOn(here.store, 'get').mockRejectedValue(new Error()),
    'could_not_check',
  ],
] satisfies [ToolAccount, string, (computer: Computer) => unknown, string][])(
  '%s that %s',
  async (tool, _, happens, state) => {
    const made = await computer({ signedIn: true })
    happens(made)
    expect((await made.statusOf(tool))?.state).toBe(state)
  },
)

test.each(['heygen', 'higgsfield'] as const)(
  'what %s refused stays ended while it cannot be reached',
  async tool => {
    const { shop, statusOf } = await computer({ signedIn: true })
    shop.withdraw(tool)
    // This look learns of the refusal while the server still answers. The next one cannot reach it
    // and must not fall back to `connected`, as it would for an account that was merely away.
    await statusOf(tool)
    shop.goAway(60_000)
    expect(await statusOf(tool)).toMatchObject({ state: 'sign_in_ended' })
  },
)

test('a sign-in that cannot outlast a paid step shows as connected, but does not count for making', async () => {
  const { secrets, here, statusOf } = await computer()
  // Ends in 600,000 ms, ten minutes from now. That is beyond the usual margin of 120,000 ms but
  // within the longer one for paid steps. There is no refresh token, so it cannot be renewed to
  // last longer.
  secrets.set(
    'tool-account/elevenlabs',
    JSON.stringify({ accessToken: 'a', expiresAt: Date.now() + 600_000 }),
  )
  // A second look over the same store that differs in its margin, so the two answers below come
  // from one stored sign-in.
  const forMaking = toolAccountLook({ ...here, balances: NO_BALANCES, marginMs: paidStepSignInMarginMs })
  expect([await statusOf('elevenlabs'), await forMaking('elevenlabs')]).toEqual([
    { state: 'connected' },
    { state: 'sign_in_ended' },
  ])
})

test.each(['higgsfield', 'heygen'] as const)(
  "%s's balance sends a person without a sign-in to get one",
  async tool => {
    const { balances } = await computer()
    // The error names the tool to sign in to and is not retryable, since another try without a
    // sign-in would end the same way.
    await expect(balances.read(tool)).rejects.toMatchObject({
      name: 'CostOkError',
      retryable: false,
      signIn: tool,
    })
  },
)

test('a sign-in that was opened twice is finished in either tab, and a sign-out ends one under way', async () => {
  const { keeper, secrets, nextOpened } = await computer()
  const first = keeper.signIn('recraft')
  const firstPage = await nextOpened()
  const second = keeper.signIn('recraft')
  // The second page is taken off the list but never answered; only the success in the first tab
  // can end its wait.
  await nextOpened()
  // Two open tabs of one tool are listed once.
  expect(keeper.state()).toMatchObject({ signingIn: ['recraft'] })
  await answerSignIn(firstPage)
  // The second try also answers `ok`, although its own page was left alone: the account is signed
  // in, which is what its person wanted.
  expect(await Promise.all([first, second])).toEqual([{ ok: true }, { ok: true }])
  expect(keeper.state()).toMatchObject({ signingIn: [], statuses: { recraft: { state: 'connected' } } })
  expect(await keeper.signIn('recraft')).toEqual({ ok: false, message: 'Recraft is already signed in.' })

  await keeper.signOut('recraft')
  const third = keeper.signIn('recraft')
  await nextOpened()
  // The sign-out does not wait for the open try to wind up, so both are awaited before the state
  // and the store are read.
  await Promise.all([keeper.signOut('recraft'), third])
  expect([keeper.state(), secrets.size]).toMatchObject([{ signingIn: [] }, 0])
})

test('the newest try to sign in tells its failure at once, and an older tab can still be finished', async () => {
  const { keeper, statusOf, nextOpened } = await computer()
  const first = keeper.signIn('recraft')
  const firstPage = await nextOpened()
  const second = keeper.signIn('recraft')
  const { searchParams: asked } = new URL(await nextOpened())
  // Denies the second page by hand. Each try has its own port and state, so the first page is
  // untouched and can still be answered.
  await fetch(`${asked.get('redirect_uri')}?state=${asked.get('state')}&error=access_denied`)
  expect(await second).toMatchObject({ ok: false, message: expect.stringContaining('did not allow') })
  // The first tab is still open, but nobody is taken to be waiting for it, so the window shows no
  // sign-in under way.
  expect(keeper.state()).toMatchObject({ signingIn: [] })
  await answerSignIn(firstPage)
  expect(await first).toEqual({ ok: true })
  expect(await statusOf('recraft')).toEqual({ state: 'connected' })
})

test('Canva stays closed after it turned Vellora away, until the next try', async () => {
  const { keeper, statusOf, nextOpened } = await computer()
  const answer = keeper.signIn('canva')
  const { searchParams: asked } = new URL(await nextOpened())
  await fetch(`${asked.get('redirect_uri')}?state=${asked.get('state')}&error=unauthorized_client`)
  expect(await answer).toMatchObject({
    ok: false,
    message: expect.stringMatching(/^Canva isn't letting Vellora in/),
  })
  // This look finds no sign-in in the store; `closed` comes from what the keeper remembers of the
  // last try.
  expect(await statusOf('canva')).toEqual({ state: 'closed' })
  // Both must run side by side, because `signIn` resolves only after the browser has come back.
  await Promise.all([keeper.signIn('canva'), nextOpened().then(answerSignIn)])
  expect(await statusOf('canva')).toMatchObject({ state: 'connected' })
})

test('a HeyGen key is kept only once HeyGen takes it, and a refused one leaves the kept one', async () => {
  const { shop, keeper, secrets, statusOf } = await computer()
  const expiresAt = '2999-01-01T00:00:00.000Z'
  const key = shop.heygenKey({ expiresAt })
  // A refused avatar list does not cost the key its place: it is kept, but without full access.
  shop.fail('GET /v3/avatars', 'refused')
  // The space and the line break around the pasted key must not reach the store, as the comparison
  // near the end shows.
  expect(await keeper.addHeygenKey(` ${key}\n`)).toEqual({ ok: true, fullAccess: false, expiresAt })

  // Gives the refusal alone, or `false` if the key was accepted, which matches none of the
  // expectations below.
  const refusalOf = (text: string) => keeper.addHeygenKey(text).then(answer => !answer.ok && answer.refusal)
  expect(await refusalOf(`${SECRET_PREFIX}unknown`)).toEqual({ why: 'not_accepted' })
  // The key carries three scopes, and the answer names the two it lacks, so the person can be told
  // what to add.
  expect(
    await refusalOf(shop.heygenKey({ scopes: ['videos:write', 'avatars:read', 'assets:write'] })),
  ).toEqual({
    why: 'missing_scopes',
    missing: ['voices:read', 'account:read'],
  })
  // Trouble while checking is told apart from a refusal: a busy server gives `unreachable`, a 404
  // on the key's own details `unreadable`.
  shop.fail('GET /v3/voices', 'busy')
  expect(await refusalOf(shop.heygenKey())).toEqual({ why: 'unreachable' })
  shop.fail('GET /v3/api_keys/self', 'closed')
  expect(await refusalOf(shop.heygenKey())).toEqual({ why: 'unreadable' })
  // Four keys were turned down since the first was stored, and it is still there with its date.
  expect(secrets.get(HEYGEN_VAULT_NAME)).toBe(JSON.stringify({ key, expiresAt }))
  expect(await statusOf('heygen')).toMatchObject({ state: 'connected', keyExpiresAt: expiresAt })
})
