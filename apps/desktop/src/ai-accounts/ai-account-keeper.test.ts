/*
 * Tests how the keeper of AI accounts reports each tool's status and stores the Member's choices.
 * `keeperWith` builds a keeper on a defaults file in a fresh folder, with a detector that finds
 * every account connected, and each test replaces only the parts it is about. The sign-in and
 * detection tests start real child processes, while the others use plain functions. The last test
 * leaves the keeper out and calls the detector directly.
 */
import { defaultAiDefaults } from '@vellora/records/accounts/ai-accounts.ts'
import { expect, test, vi } from 'vitest'
import { aiStandInLaunches } from '../../testing/stand-ins/ai/ai-stand-in.ts'
import { setAiBehaviour } from '../../testing/stand-ins/ai/behaviour.ts'
import { testAiStep } from '../steps/ai-steps/fixtures/test-ai-step.ts'
import { type AiAccountKeeperDeps, aiDefaultsFile, createAiAccountKeeper } from './ai-account-keeper.ts'
import { cliPrograms } from './cli-programs.ts'
import { detectAiAccount } from './detect-ai-account.ts'
import { signInOpener } from './sign-in-opener.ts'

async function keeperWith(deps: Partial<AiAccountKeeperDeps> = {}) {
  const store = aiDefaultsFile((await testAiStep()).root)
  const detect = async () => ({ state: 'connected' }) as const
  // `deps` is spread last and so overrides the defaults. The returned `store` is always the file,
  // so a test that passes a store of its own has to look at that one.
  return { store, keeper: createAiAccountKeeper({ detect, store, openSignIn: async () => {}, ...deps }) }
}

test('a signed-out tool is signed in by its own command, and seen so at the next look', async () => {
  const { folder } = await testAiStep()
  setAiBehaviour(folder, { claude: 'signed_out', codex: 'api_key' })
  const programs = cliPrograms({ env: {}, launches: aiStandInLaunches({ folder }) })
  const { keeper } = await keeperWith({
    detect: account => detectAiAccount(account, programs),
    openSignIn: signInOpener({ programs, isStandIn: () => true }),
  })
  expect(await keeper.signIn('claude')).toEqual({ ok: true })
  // Signing in only opens the tool's own command, so the state still says signed out until a later
  // look.
  expect(keeper.state()).toMatchObject({
    statuses: { claude: { state: 'signed_out' }, codex: { state: 'not_allowed' } },
  })
  // Nothing tells the test when the sign-in has taken effect, so it scans again until the account
  // shows as connected.
  await expect
    .poll(() => keeper.rescan().then(keeper.state))
    .toMatchObject({
      statuses: { claude: { state: 'connected', signedInAs: 'noa@example.com', plan: 'Pro' } },
    })
  expect(await keeper.signIn('claude')).toEqual({ ok: false, message: 'Claude is already signed in.' })
})

test('changes made at once are all kept, and only real changes are told', async () => {
  const { keeper, store } = await keeperWith()
  const listener = vi.fn()
  keeper.onChange(listener)
  // Two of these changes touch the same account. If each worked from the choices as they were at
  // the start, the later write would drop the model or the effort of the other.
  await Promise.all([
    keeper.setModelAndEffort('claude', { model: 'haiku' }),
    keeper.setModelAndEffort('claude', { effort: 'low' }),
    keeper.setDefaultAccount('claude'),
  ])
  await keeper.rescan()
  expect(await store.read()).toMatchObject({ choices: { claude: { model: 'haiku', effort: 'low' } } })
  // The exact count matters: telling the listener after each of the three changes and the rescan
  // would make four.
  expect(listener).toHaveBeenCalledTimes(3)
})

test('a refused choice writes nothing', async () => {
  const { keeper, store } = await keeperWith()
  const answers = await Promise.all([
    keeper.setDefaultAccount('codex'),
    keeper.setDefaultAccount('__proto__'),
    keeper.setModelAndEffort('codex', { effort: 'max' }),
  ])
  expect(answers).toMatchObject([
    { message: expect.stringMatching(/^Codex steps are off for now/) },
    { message: expect.stringContaining('is not an AI Account') },
    { message: 'That is not an effort Codex offers.' },
  ])
  // `undefined` means that nothing has been stored, so none of the three refusals got as far as a
  // write.
  expect(await store.read()).toBeUndefined()
})

test('choices that could not be read are never written over, and a failed write changes nothing', async () => {
  // A read that fails differs from one that finds nothing. After a failure there may be choices
  // that the keeper cannot see, so it must not write.
  const store = {
    read: vi.fn().mockRejectedValue(new Error('EBUSY')),
    write: vi.fn().mockRejectedValue(new Error('ENOSPC')),
  }
  const { keeper } = await keeperWith({ store, detect: () => Promise.reject(new Error('broken')) })
  const change = () => keeper.setModelAndEffort('claude', { model: 'haiku' })
  expect(await change()).toMatchObject({ message: expect.stringContaining('so it did not replace them') })
  expect(store.write).not.toHaveBeenCalled()
  expect(keeper.state()).toMatchObject({
    statuses: { claude: { reason: 'Vellora could not look at Claude Code.' } },
  })

  // Now the read succeeds and finds nothing, so the same change gets as far as the write, which
  // fails. The defaults afterwards show that the model was not kept in memory either.
  store.read.mockResolvedValue(undefined)
  expect(await change()).toMatchObject({ message: expect.stringContaining('could not keep that choice') })
  expect(await keeper.defaults()).toEqual(defaultAiDefaults())
})

test.each([
  ['/nowhere/claude', '', { state: 'not_installed' }],
  [
    process.execPath,
    'setInterval(() => {}, 1000)',
    { reason: 'Claude Code had not answered after 0.3 seconds, so Vellora stopped asking.' },
  ],
])('a status command that cannot answer: %s %s', async (command, script, status) => {
  // Node runs the script, and `--` ends Node's own options, so whatever the status command adds is
  // not taken for one of them. The interval keeps the process alive past the limit of 300 ms,
  // which the message gives as 0.3 seconds.
  const programs = cliPrograms({ env: {}, launches: { claude: { command, args: ['-e', script, '--'] } } })
  expect(await detectAiAccount('claude', programs, 300)).toMatchObject(status)
})
