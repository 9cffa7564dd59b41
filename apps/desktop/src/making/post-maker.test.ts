import { MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import type { MakingPost } from '@vellora/records/making/making-post.ts'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { testJob } from './fixtures/test-job.ts'
import { keepAwake } from './keep-awake.ts'
import { createPostMaker } from './post-maker.ts'
import { type MakingOutcome, notMade, STOPPED } from './process/worker-protocol.ts'

const HANDED_IN: MakingOutcome = { kind: 'handed_in' }
const STEP_MADE: MakingOutcome = { kind: 'step_made' }
const TOOL_PAUSED: MakingOutcome = {
  kind: 'tool_paused',
  pause: { kind: 'sign_in', tool: 'higgsfield', step: { id: 'plates', name: 'Plates' } },
}
const early = testJob('early', { deadline: '2030-01-01T00:00:00.000Z' })
const late = testJob('late', { deadline: '2030-01-02T00:00:00.000Z' })

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function testMaker() {
  const started: string[] = []
  const blockers = new Set<number>()
  const giveUp = vi.fn(async (_post: MakingPost) => {})
  const waitsAgain = vi.fn((_post: MakingPost, _isWaiting: boolean) => {})
  const onQueued = vi.fn((_post: MakingPost) => {})
  let job: { readonly answer: (outcome: MakingOutcome) => void; readonly signal: AbortSignal } | undefined
  const maker = createPostMaker({
    make: ({ postId }, signal) =>
      new Promise(answer => {
        started.push(postId)
        job = { answer, signal }
      }),
    sleepBlocker: keepAwake({
      start: () => blockers.add(blockers.size + 1).size,
      stop: id => void blockers.delete(id),
    }),
    giveUp,
    waitsAgain,
    onQueued,
  })
  async function end(outcome: MakingOutcome) {
    job?.answer(outcome)
    await vi.advanceTimersByTimeAsync(0)
  }
  return { maker, started, blockers, giveUp, waitsAgain, onQueued, end, isAborted: () => job?.signal.aborted }
}

test('Posts are made one at a time, the earliest first, each once, and the computer stays awake meanwhile', async () => {
  const { maker, started, blockers, end } = testMaker()
  maker.setPosts([late, early, early])
  maker.setPosts([late, early])
  expect([started, blockers.size, maker.postsBeingMade()]).toEqual([['early'], 1, 2])
  await end(HANDED_IN)
  maker.setPosts([late, early])
  await end(HANDED_IN)
  expect([started, blockers.size]).toEqual([['early', 'late'], 0])

  maker.setPosts([{ ...early, stepRetries: 1 }])
  expect(started).toEqual(['early', 'late', 'early'])
})

test('a remake that was stopped ends for the one that was asked for after it', async () => {
  const { maker, started, end, isAborted } = testMaker()
  const redo = (redoId: string, pickedUpAt: string): MakingPost => ({
    ...early,
    pickedUpAt,
    work: { kind: 'redo', redoId, note: 'Calmer.', approved: true },
  })
  maker.setPosts([redo('first', '2029-12-30T00:00:00.000Z')])
  maker.setPosts([redo('second', '2029-12-31T00:00:00.000Z')])
  expect(isAborted()).toBe(true)
  await end(STOPPED)
  expect(started).toEqual(['early', 'early'])
})

test.each([
  ['let go', false, { kind: 'taken_over' }],
  ['stopped', true, STOPPED],
] as const)(
  'a Post that was %s is made again once it is picked up again',
  async (_, isCancelled, outcome) => {
    const { maker, started, end } = testMaker()
    maker.setPosts([early])
    maker.setPosts([])
    if (isCancelled) void maker.cancel('early')
    await end(outcome)
    maker.setPosts([early])
    expect(started).toEqual(['early', 'early'])
  },
)

test('a job without a result is tried again after two minutes and after ten, then given up', async () => {
  const { maker, started, giveUp, end } = testMaker()
  maker.setPosts([early])
  for (const minutes of [2, 10]) {
    const tries = started.length
    await end(notMade('It crashed.'))
    maker.setPosts([early])
    await vi.advanceTimersByTimeAsync(minutes * MINUTE_MS - 1)
    expect([started.length, maker.makes('early')]).toEqual([tries, false])
    await vi.advanceTimersByTimeAsync(1)
    expect(started.length).toBe(tries + 1)
  }
  expect(giveUp).not.toHaveBeenCalled()
  await end(notMade('It crashed.'))
  maker.setPosts([early])
  expect([started.length, giveUp.mock.calls, vi.getTimerCount()]).toEqual([3, [[early, 'It crashed.']], 0])
})

test('a job that was cut off is told to wait, until somebody else has its Post', async () => {
  const { maker, waitsAgain, end } = testMaker()
  maker.setPosts([early])
  await end(notMade('It crashed.'))
  maker.setPosts([early])
  expect(waitsAgain.mock.calls).toEqual([[early, true]])
  maker.setPosts([])
  expect(waitsAgain.mock.calls).toEqual([
    [early, true],
    [early, false],
  ])
})

test('a Post that failed and is tried again is told to wait for its turn, once', async () => {
  const { maker, onQueued, end } = testMaker()
  maker.setPosts([late])
  await end({ kind: 'handed_in' })
  maker.setPosts([late])
  maker.setPosts([early])
  const again = { ...late, stepRetries: 1 }
  for (const _ of [1, 2]) maker.setPosts([early, again])
  // Its Recipe was saved anew while it is being made.
  maker.setPosts([{ ...early, recipe: { version: 7, steps: [], tools: [] } }, again])
  expect(onQueued.mock.calls).toEqual([[late], [early], [again]])
})

test('a paused job waits for its time, also one further away than a timer reaches', async () => {
  const { maker, started, end } = testMaker()
  const waitMs = 30 * 24 * 60 * MINUTE_MS
  maker.setPosts([early])
  await end({ kind: 'paused', resumesAt: new Date(Date.now() + waitMs).toISOString() })
  await vi.advanceTimersByTimeAsync(waitMs - 1)
  expect(started).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(1)
  expect(started).toHaveLength(2)
})

test.each([
  [true, 2],
  [false, 1],
])('a job that pauses for a tool, resumed meanwhile: %s, is started %i times', async (isResumed, times) => {
  const { maker, started, end } = testMaker()
  maker.setPosts([early])
  maker.setPosts([early], isResumed ? [early] : [])
  await end(TOOL_PAUSED)
  maker.setPosts([early])
  expect(started).toHaveLength(times)
})

test.each([STOPPED, notMade('Killed.'), { kind: 'paused', resumesAt: '2000-01-01T00:00:00Z' } as const])(
  'a cancelled job that ends $kind is not made again',
  async outcome => {
    const { maker, started, giveUp, end, isAborted } = testMaker()
    maker.setPosts([early])
    const cancelled = maker.cancel('early')
    expect(isAborted()).toBe(true)
    await end(outcome)
    await cancelled
    maker.setPosts([early])
    await vi.advanceTimersByTimeAsync(20 * MINUTE_MS)
    expect([started, giveUp.mock.calls]).toEqual([['early'], []])
  },
)

test('an exclusive task runs between Posts, and lets only the Posts go first that must', async () => {
  const { maker, started, end } = testMaker()
  maker.setPosts([testJob('first', { deadline: '2029-01-01T00:00:00.000Z' }), early, late])
  const outcome = maker.exclusively(async (_, { letPostsGo }) => {
    started.push('task')
    await letPostsGo(({ postId }) => postId === 'early')
    started.push('task goes on')
    return STEP_MADE
  })
  await end(HANDED_IN)
  await end(HANDED_IN)
  expect(await outcome).toEqual(STEP_MADE)
  expect(started).toEqual(['first', 'task', 'early', 'task goes on', 'late'])
})

test('a task that somebody waits for is told so, goes before the other tasks, and can leave the queue', async () => {
  const { maker, started, end } = testMaker()
  maker.setPosts([early])
  const run = (name: string) => async () => {
    started.push(name)
    return STEP_MADE
  }
  const awaited = () => ({ stop: new AbortController(), onWait: vi.fn() })
  const [first, second] = [awaited(), awaited()]
  const build = maker.exclusively(run('build'))
  const tasks = [first, second].map((each, place) =>
    maker.exclusively(run(`step ${place}`), { ...each, stop: each.stop.signal }),
  )
  expect([first, second].map(({ onWait }) => onWait.mock.calls.length)).toEqual([1, 1])
  first.stop.abort()
  expect(await tasks[0]).toEqual(STOPPED)
  await end(HANDED_IN)
  await build
  expect(started).toEqual(['early', 'step 1', 'build'])
})

test('a yield with an end lasts until then', async () => {
  const { maker } = testMaker()
  const until = new AbortController()
  void maker.exclusively((_, { letPostsGo }) => letPostsGo(() => true, until.signal).then(() => STEP_MADE))
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  expect(maker.postsBeingMade()).toBe(1)
  until.abort()
  await maker.idle()
})

test('a stop waits for the running job, answers the waiting tasks, and leaves no timer or blocker', async () => {
  const { maker, started, blockers, end, isAborted } = testMaker()
  maker.setPosts([early, late])
  const task = maker.exclusively(async () => STEP_MADE)
  const stopped = vi.fn()
  void maker.stop().then(stopped)
  expect([await task, isAborted(), stopped.mock.calls]).toEqual([STOPPED, true, []])
  await end({ kind: 'paused', resumesAt: '2999-01-01T00:00:00Z' })
  maker.setPosts([late])
  expect([started, stopped.mock.calls.length, blockers.size, vi.getTimerCount()]).toEqual([
    ['early'],
    1,
    0,
    0,
  ])
})
