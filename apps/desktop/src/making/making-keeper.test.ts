import { MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { OLDER_SIDE_TEXTS } from '@vellora/records/core/online-version.ts'
import type { MakingList } from '@vellora/records/making/making-post.ts'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { testStep } from '../runner/fixtures/test-recipe.ts'
import { SIGNED_IN, testSession } from '../session/fixtures/test-session.ts'
import { testJob } from './fixtures/test-job.ts'
import { createMakingKeeper, type MakingKeeperDeps, NOBODY_SIGNED_IN } from './making-keeper.ts'
import { createPostMaker } from './post-maker.ts'
import { type MakingOutcome, notMade, STOPPED } from './process/worker-protocol.ts'

const SCRIPT = testStep('script', 'ai', { prompt: 'Write.', settings: { schema: { type: 'object' } } })
const VOICE = testStep('voice', 'tool', {
  tool: 'elevenlabs',
  settings: { action: 'text_to_speech', voice_id: 'Voice000000000000001', model_id: 'a' },
  reads: [SCRIPT.writes],
})

/**
 * Moving the clock by 0 ms lets pending promises and timers that are already due run, without
 * reaching the next poll.
 */
const settle = () => vi.advanceTimersByTimeAsync(0)

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

async function testKeeper(listed: Partial<MakingList>, more: Partial<MakingKeeperDeps> = {}) {
  const session = testSession()
  const started: string[] = []
  const ends: ((outcome: MakingOutcome) => void)[] = []
  const log: string[] = []
  // `listed` is spread anew at each call, so a test that changes it later changes what the next
  // read finds.
  const source = {
    list: vi.fn(async (): Promise<MakingList> => ({ posts: [], skipped: 0, ...listed })),
    continueMaking: vi.fn(async () => true),
  }
  const keeper = createMakingKeeper({
    session,
    source,
    home: { onPageChanged: () => () => {} },
    madeByHand: async () => false,
    pickingUp: () => false,
    logger: { warn: line => log.push(line) },
    createMaker: () =>
      createPostMaker({
        // `push` returns the new length, which is never 0 here, so the id is noted as well. `ends`
        // and `started` therefore grow in the same order.
        make: ({ postId }) => new Promise(end => ends.push(end) && started.push(postId)),
        sleepBlocker: { start: () => {}, stop: () => {} },
      }),
    ...more,
  })
  async function end(outcome: MakingOutcome) {
    // Ends the making that has been open longest. Without an open one, this only settles.
    ends.shift()?.(outcome)
    await settle()
  }
  // Not awaited, because a stop can wait for a making that the test never ends.
  onTestFinished(() => void keeper.stop())
  await settle()
  return { keeper, session, source, started, log, end }
}

test('Posts being picked up or made by hand are left alone', async () => {
  const posts = ['a-picking-up', 'b-by-hand', 'c-unknown', 'd-ready'].map(id => testJob(id))
  const { keeper, started, log } = await testKeeper(
    { posts },
    {
      pickingUp: ({ postId }) => postId === 'a-picking-up',
      async madeByHand({ postId }) {
        if (postId === 'c-unknown') throw new Error('No access.')
        return postId === 'b-by-hand'
      },
    },
  )
  // The second read after the one in `testKeeper`. The Post made by hand is warned about once all
  // the same, since the keeper remembers whom it left alone.
  await keeper.refresh()
  expect([started, keeper.postsBeingMade()]).toEqual([['d-ready'], 1])
  expect(log.filter(line => line.includes('is being made by hand'))).toHaveLength(1)
})

test('after a sign-out, the next sign-in makes nothing until the earlier making has stopped', async () => {
  const { keeper, session, started, end } = await testKeeper({ posts: [testJob('a')] })
  session.signOut()
  // The sign-out has dropped the maker, though its job is still open, so a task is refused at
  // once.
  expect(await keeper.exclusively(async () => STOPPED)).toEqual(notMade(NOBODY_SIGNED_IN))
  session.signIn()
  session.signOut()
  session.signIn()
  const build = keeper.exclusively(async () => ({ kind: 'step_made' }))
  await settle()
  // The new maker has to wait for the stop of the first one, which hangs on the open job of `a`.
  // Signing out and in again meanwhile must not let a second making begin.
  expect(started).toEqual(['a'])
  await end(STOPPED)
  expect([await build, started]).toEqual([{ kind: 'step_made' }, ['a', 'a']])
})

test('until the older side was updated, Posts and Builds wait, and a step that somebody waits for says why', async () => {
  const listed = { posts: [testJob('a'), testJob('b')] }
  const { keeper, session, source, started, end } = await testKeeper(listed)
  session.set({ ...SIGNED_IN, older: 'service' })
  await end(STOPPED)
  const build = keeper.exclusively(async () => {
    started.push('build')
    return STOPPED
  })
  // A task with `awaited` is answered with the reason at once, while the build above, which has
  // none, waits for the update.
  const awaited = { stop: new AbortController().signal, onWait: () => {} }
  expect(await keeper.exclusively(async () => STOPPED, awaited)).toEqual(notMade(OLDER_SIDE_TEXTS.service))
  await vi.advanceTimersByTimeAsync(60 * MINUTE_MS)
  // An hour holds about twelve polls of 5 minutes, yet the list was read only the first time: the
  // keeper checks for an older side before it asks the source.
  expect([started, keeper.postsBeingMade(), source.list.mock.calls.length]).toEqual([['a'], 0, 1])

  session.set(SIGNED_IN)
  await settle()
  await end({ kind: 'handed_in' })
  await build
  // Sorted, because the test leaves open whether `b` or the build gets its turn first.
  expect(started.toSorted()).toEqual(['a', 'a', 'b', 'build'])
})

test('a Post that paused for a sign-in is asked about only after the Tool Accounts changed', async () => {
  const listed = { posts: [testJob('a')] }
  const { keeper, source, started, end } = await testKeeper(listed, { toolSignedIn: async () => true })
  await end({ kind: 'tool_paused', pause: { kind: 'sign_in', tool: 'heygen', step: { id: 's', name: 'S' } } })
  listed.posts = [testJob('a', { waiting: { tool: 'heygen' } })]
  await keeper.refresh()
  // The Post was queued at 0 changes of Tool Accounts and the count is still 0, so asking would
  // only make it pause again. `toolsChanged` raises it to 1, and the Post goes on.
  expect(source.continueMaking).not.toHaveBeenCalled()
  await keeper.toolsChanged()
  expect(started).toEqual(['a', 'a'])
})

// The tool is not signed in in either case, so giving it up decides. With `notConnected` the
// keeper does not even ask whether it was given up.
test.each([
  [{ tool: 'elevenlabs' }, ['a']],
  [{ tool: 'elevenlabs', notConnected: true }, []],
] as const)('signing out of an account carries on a Post that waits for %j: %j', async (waiting, made) => {
  const { started } = await testKeeper(
    { posts: [testJob('a', { waiting })] },
    { toolSignedIn: async () => false, toolGivenUp: async () => true },
  )
  expect(started).toEqual(made)
})

// No step of this Recipe is paid through HeyGen, so that wait has lost its reason and the Post
// goes on without a sign-in. The voice step still needs ElevenLabs.
test.each([
  ['elevenlabs', []],
  ['heygen', ['a']],
] as const)(
  'a Post that waits for %s, and whose Recipe has a voice by ElevenLabs now: %j',
  async (tool, made) => {
    const recipe = { version: 2, steps: [SCRIPT, VOICE] }
    const { started } = await testKeeper(
      { posts: [testJob('a', { recipe, waiting: { tool, notConnected: true } })] },
      { toolSignedIn: async () => false },
    )
    expect(started).toEqual(made)
  },
)

// A named time gets 2 seconds to spare, so 10 seconds become 12. Ten minutes are cut to the usual
// poll of 5, and a time already past falls back to that poll too.
test.each([
  [10_000, 12_000],
  [10 * MINUTE_MS, 5 * MINUTE_MS],
  [-1, 5 * MINUTE_MS],
])('told to read again in %i ms, it reads after %i ms', async (inMs, afterMs) => {
  const { source } = await testKeeper({ readAgainAt: new Date(Date.now() + inMs).toISOString() })
  await vi.advanceTimersByTimeAsync(afterMs - 1)
  expect(source.list).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(1)
  expect(source.list).toHaveBeenCalledTimes(2)
})

test('a failed read is repeated every half minute and logged once', async () => {
  const { keeper, source, log } = await testKeeper({})
  source.list.mockRejectedValue(new Error('Offline.'))
  await keeper.refresh()
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  // One good read at the start, the failed refresh, and the repeats after 30 and 60 seconds make
  // 4.
  expect(source.list).toHaveBeenCalledTimes(4)
  expect(log).toEqual(['Could not read the Posts this computer must make: Error: Offline.'])
})
