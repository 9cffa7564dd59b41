import { type MakingPost, makingJobKey } from '@vellora/records/making/making-post.ts'
import {
  EMPTY_QUEUE,
  finishJob,
  postsInQueue,
  reconcile,
  startNext,
  staysAwake,
} from '@vellora/records/making/making-queue.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { createJobHolds } from './job-holds.ts'
import type { KeepAwake } from './keep-awake.ts'
import { type MakingOutcome, notMade, STOPPED } from './process/worker-protocol.ts'

/** The holds after a job's first and second end without a result. The third gives it up. */
const NOT_MADE_RETRY_MS = [120_000, 600_000]

/** How a long exclusive task lets others go before it. */
export type PostsFirst = {
  /** The job being made, then the waiting ones. */
  readonly queued: () => readonly MakingPost[]
  /** Runs the jobs that must go, and settles when none is left and `hold`, if given, has aborted. */
  readonly letPostsGo: (mustGo: (post: MakingPost) => boolean, hold?: AbortSignal) => Promise<void>
  /** Runs the tasks that somebody waits for. */
  readonly letAwaitedGo: () => Promise<void>
}

/** Work that must not run beside a Post. It has to end soon after the signal aborts. */
export type ExclusiveTask = (signal: AbortSignal, postsFirst: PostsFirst) => Promise<MakingOutcome>

/** For a task that somebody sits and waits for. It goes before the tasks that nobody watches. */
export type AwaitedTask = {
  /** Gives its turn up while it still waits for it. */
  readonly stop: AbortSignal
  /** Called when other work has to end first. */
  readonly onWait: () => void
}

export type PostMaker = {
  /** All that this Computer is to make now. `resumed` are those whose Tool Account is signed in again. */
  readonly setPosts: (posts: readonly MakingPost[], resumed?: readonly MakingPost[]) => void
  readonly exclusively: (task: ExclusiveTask, awaited?: AwaitedTask) => Promise<MakingOutcome>
  /** Jobs and exclusive tasks, running or waiting. Held jobs do not count. */
  readonly postsBeingMade: () => number
  readonly makes: (postId: string) => boolean
  readonly idle: () => Promise<void>
  /** Ends every job of the Post, and settles when the running one has ended. */
  readonly cancel: (postId: string) => Promise<void>
  readonly stop: () => Promise<void>
}

export type PostMakerDeps = {
  readonly make: (post: MakingPost, signal: AbortSignal) => Promise<MakingOutcome>
  readonly awake: KeepAwake
  readonly logger?: WarningLog
  readonly now?: () => number
  /** Reports as Failed a job that never got made. */
  readonly giveUp?: (post: MakingPost, reason: string) => Promise<void>
}

type WaitingTask = {
  readonly task: ExclusiveTask
  readonly answer: (outcome: MakingOutcome) => void
  readonly isAwaited: boolean
}
type Yield = {
  readonly mustGo: (post: MakingPost) => boolean
  readonly hold: AbortSignal | undefined
  readonly done: () => void
}

/** The queue of this Computer's making jobs: one at a time, the earliest deadline first. */
export function createPostMaker({ make, awake, logger, now = Date.now, giveUp }: PostMakerDeps): PostMaker {
  const { warn } = createWarnings(logger)
  const stopping = new AbortController()
  const holds = createJobHolds(now, () => setPosts(lastPosts))
  /** Jobs that are over, though the online list may still have them. */
  const ended = new Set<string>()
  /** Jobs that were resumed while they were still running. */
  const takenBack = new Set<string>()
  const notMadeTries = new Map<string, number>()
  const waitingTasks: WaitingTask[] = []
  const idleWaiters: (() => void)[] = []
  let queue = EMPTY_QUEUE
  let lastPosts: readonly MakingPost[] = []
  let running: { readonly cancelling: AbortController; readonly done: Promise<void> } | undefined
  let runningTask: Promise<void> | undefined
  let yielding: Yield | undefined

  const queued = () => (queue.making ? [queue.making, ...queue.waiting] : queue.waiting)
  const tasksInHand = () => waitingTasks.length + (runningTask ? 1 : 0)
  const postsBeingMade = () => postsInQueue(queue) + tasksInHand()

  function setPosts(posts: readonly MakingPost[], resumed: readonly MakingPost[] = []) {
    if (stopping.signal.aborted) return
    lastPosts = posts
    for (const key of resumed.map(makingJobKey)) {
      ended.delete(key)
      if (queue.making && key === makingJobKey(queue.making)) takenBack.add(key)
    }
    const listed = new Set(posts.map(makingJobKey))
    for (const known of [ended, notMadeTries]) {
      for (const key of known.keys()) if (!listed.has(key)) known.delete(key)
    }
    holds.release((key, isDue) => isDue || !listed.has(key))
    const free = posts.filter(post => !holds.has(makingJobKey(post)))
    queue = reconcile(queue, free, ended)
    pump()
  }

  function pump() {
    if (stopping.signal.aborted) return
    if (!queue.making && !runningTask) startNextTask()
    const [next] = queue.waiting
    if (next && !queue.making && (!runningTask || yielding?.mustGo(next))) startJob(next)
    if (
      yielding &&
      !queue.making &&
      yielding.hold?.aborted !== false &&
      !queue.waiting.some(yielding.mustGo)
    ) {
      endYield()
    }
    followBusyness()
  }

  function startJob(post: MakingPost) {
    queue = startNext(queue)
    const cancelling = new AbortController()
    const signal = AbortSignal.any([stopping.signal, cancelling.signal])
    const done = outcomeOf(() => make(post, signal)).then(outcome => {
      settle(post, outcome, signal.aborted)
      running = undefined
      queue = finishJob(queue)
      pump()
    })
    running = { cancelling, done }
  }

  /** Decides whether a job is over, held, or free to be queued by the next list. */
  function settle(post: MakingPost, outcome: MakingOutcome, isCancelled: boolean) {
    const key = makingJobKey(post)
    const carriesOn = takenBack.delete(key) && outcome.kind === 'tool_paused'
    const tries = notMadeTries.get(key) ?? 0
    notMadeTries.delete(key)
    if (outcome.kind === 'not_made') warn(`Post ${post.postId} was not made: ${outcome.reason}`)
    if (outcome.kind === 'stopped' || carriesOn || stopping.signal.aborted) return
    if (isCancelled) return markEnded(key)
    if (outcome.kind === 'paused') return holds.hold(key, Date.parse(outcome.resumesAt))

    const retryMs = outcome.kind === 'not_made' ? NOT_MADE_RETRY_MS[tries] : undefined
    if (retryMs !== undefined) {
      notMadeTries.set(key, tries + 1)
      return holds.hold(key, now() + retryMs)
    }
    markEnded(key)
    if (outcome.kind === 'not_made') void tellGivenUp(post, outcome.reason)
  }

  /** Once the list has lost a job, one of that name that it holds later is a new one. */
  function markEnded(key: string) {
    if (lastPosts.some(post => makingJobKey(post) === key)) ended.add(key)
  }

  async function tellGivenUp(post: MakingPost, reason: string) {
    try {
      await giveUp?.(post, reason)
    } catch (error) {
      warn(
        `Post ${post.postId} could not be told as failed, so it is made again when Vellora starts: ${describeFailure(error)}`,
      )
    }
  }

  function startNextTask() {
    const next = waitingTasks.shift()
    if (!next) return
    // Begun a moment later: a task that yields at once must find itself running.
    runningTask = Promise.resolve()
      .then(() => run(next))
      .then(outcome => {
        runningTask = undefined
        endYield()
        next.answer(outcome)
        pump()
      })
  }

  const run = ({ task }: WaitingTask) =>
    outcomeOf(() => task(stopping.signal, { queued, letPostsGo, letAwaitedGo }))

  async function letAwaitedGo() {
    // They stand before all others.
    while (waitingTasks[0]?.isAwaited) {
      const next = waitingTasks.shift()
      if (next) next.answer(await run(next))
    }
  }

  function leave(waiting: WaitingTask) {
    const place = waitingTasks.indexOf(waiting)
    if (place < 0) return
    waitingTasks.splice(place, 1)
    waiting.answer(STOPPED)
    pump()
  }

  function letPostsGo(mustGo: Yield['mustGo'], hold?: AbortSignal): Promise<void> {
    if (stopping.signal.aborted) return Promise.resolve()
    return new Promise(done => {
      yielding = { mustGo, hold, done }
      hold?.addEventListener('abort', pump, { once: true })
      pump()
    })
  }

  function endYield() {
    yielding?.done()
    yielding = undefined
  }

  function followBusyness() {
    const isBusy = staysAwake(queue) || tasksInHand() > 0
    try {
      if (isBusy) awake.hold()
      else awake.release()
    } catch (error) {
      const what = isBusy ? 'keep the computer awake' : 'let the computer sleep again'
      warn(`Vellora could not ${what}: ${describeFailure(error)}`)
    }
    if (!isBusy) for (const waiter of idleWaiters.splice(0)) waiter()
  }

  async function cancel(postId: string) {
    const held = lastPosts.filter(post => holds.has(makingJobKey(post)))
    const keys = new Set([...queued(), ...held].filter(post => post.postId === postId).map(makingJobKey))
    for (const key of keys) {
      markEnded(key)
      notMadeTries.delete(key)
    }
    holds.release(key => keys.has(key))
    queue = { ...queue, waiting: queue.waiting.filter(post => post.postId !== postId) }
    if (queue.making?.postId !== postId) return followBusyness()
    running?.cancelling.abort()
    await running?.done
  }

  async function stop() {
    stopping.abort()
    endYield()
    holds.release(() => true)
    queue = { ...queue, waiting: [] }
    for (const { answer } of waitingTasks.splice(0)) answer(STOPPED)
    await Promise.all([running?.done, runningTask])
    followBusyness()
  }

  return {
    setPosts,
    exclusively(task, awaited) {
      if (stopping.signal.aborted || awaited?.stop.aborted) return Promise.resolve(STOPPED)
      return new Promise(answer => {
        const waiting = { task, answer, isAwaited: awaited !== undefined }
        const behind = awaited ? waitingTasks.findIndex(({ isAwaited }) => !isAwaited) : -1
        waitingTasks.splice(behind < 0 ? waitingTasks.length : behind, 0, waiting)
        awaited?.stop.addEventListener('abort', () => leave(waiting), { once: true })
        pump()
        if (waitingTasks.includes(waiting)) awaited?.onWait()
      })
    },
    postsBeingMade,
    makes: postId => queued().some(post => post.postId === postId),
    idle: async () => {
      if (postsBeingMade() > 0) await new Promise<void>(resolve => idleWaiters.push(resolve))
    },
    cancel,
    stop,
  }
}

async function outcomeOf(work: () => Promise<MakingOutcome>): Promise<MakingOutcome> {
  try {
    return await work()
  } catch (error) {
    return notMade(describeFailure(error))
  }
}
