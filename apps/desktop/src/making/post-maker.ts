import type { MakingPost } from '@vellora/records/making/making-post.ts'
import { postsInQueue, staysAwake } from '@vellora/records/making/making-queue.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { type AwaitedTask, createExclusiveTasks, type ExclusiveTask } from './exclusive-tasks.ts'
import type { SleepBlocker } from './keep-awake.ts'
import { createMakingJobs } from './making-jobs.ts'
import { type MakingOutcome, notMade, STOPPED } from './process/worker-protocol.ts'

export type PostMaker = {
  /** All that this Computer is to make now. `resumed` are those whose Tool Account is signed in again. */
  readonly setPosts: (posts: readonly MakingPost[], resumed?: readonly MakingPost[]) => void
  readonly exclusively: (task: ExclusiveTask, awaited?: AwaitedTask) => Promise<MakingOutcome>
  /** Jobs and exclusive tasks, running or waiting. Deferred jobs do not count. */
  readonly postsBeingMade: () => number
  readonly makes: (postId: string) => boolean
  readonly idle: () => Promise<void>
  /** Ends every job of the Post, and settles when the running one has ended. */
  readonly cancel: (postId: string) => Promise<void>
  readonly stop: () => Promise<void>
}

export type PostMakerDeps = {
  readonly make: (post: MakingPost, signal: AbortSignal) => Promise<MakingOutcome>
  readonly sleepBlocker: SleepBlocker
  readonly logger?: WarningLog
  readonly now?: () => number
  /** Reports as Failed a job that never got made. */
  readonly giveUp?: (post: MakingPost, reason: string) => Promise<void>
  /** A job that ended without a result waits to begin again, or no longer does. */
  readonly waitsAgain?: (post: MakingPost, isWaiting: boolean) => void
  /** A job begins to wait for its turn. */
  readonly onQueued?: (post: MakingPost) => void
}

/** Makes this Computer's Posts and runs the tasks that must not run beside one: one thing at a time, tasks first. */
export function createPostMaker({
  make,
  sleepBlocker,
  logger,
  now = Date.now,
  giveUp,
  waitsAgain,
  onQueued,
}: PostMakerDeps): PostMaker {
  const { warn } = createWarnings(logger)
  const stopping = new AbortController()
  const idleWaiters: (() => void)[] = []
  const jobs = createMakingJobs({
    make: (post, signal) => outcomeOf(() => make(post, signal)),
    stopping: stopping.signal,
    now,
    warn,
    giveUp,
    waitsAgain,
    onQueued,
    onChange: startNext,
  })
  const tasks = createExclusiveTasks({
    stopping: stopping.signal,
    queued: jobs.queued,
    onChange: startNext,
  })
  const postsBeingMade = () => postsInQueue(jobs.queue()) + tasks.count()

  function startNext() {
    if (stopping.signal.aborted) return
    if (!jobs.queue().making) tasks.startNext()
    const [next] = jobs.queue().waiting
    if (next && tasks.letsGo(next)) jobs.startNext()
    const { making, waiting } = jobs.queue()
    if (!making) tasks.jobsEnded(waiting)
    followBusyness()
  }

  function followBusyness() {
    const isBusy = staysAwake(jobs.queue()) || tasks.count() > 0
    const what = isBusy ? 'keep the computer awake' : 'let the computer sleep again'
    const failed = (error: unknown) => warn(`Vellora could not ${what}: ${describeFailure(error)}`)
    try {
      if (isBusy) sleepBlocker.start(failed)
      else sleepBlocker.stop()
    } catch (error) {
      failed(error)
    }
    if (!isBusy) for (const waiter of idleWaiters.splice(0)) waiter()
  }

  return {
    setPosts: jobs.setPosts,
    exclusively(task, awaited) {
      if (stopping.signal.aborted || awaited?.stop.aborted) return Promise.resolve(STOPPED)
      return tasks.add((signal, postsFirst) => outcomeOf(() => task(signal, postsFirst)), awaited)
    },
    postsBeingMade,
    makes: postId => jobs.queued().some(post => post.postId === postId),
    idle: async () => {
      if (postsBeingMade() > 0) await new Promise<void>(resolve => idleWaiters.push(resolve))
    },
    async cancel(postId) {
      const cancelled = jobs.cancel(postId)
      followBusyness()
      await cancelled
    },
    async stop() {
      stopping.abort()
      await Promise.all([tasks.stop(), jobs.stop()])
      followBusyness()
    },
  }
}

async function outcomeOf(work: () => Promise<MakingOutcome>): Promise<MakingOutcome> {
  try {
    return await work()
  } catch (error) {
    return notMade(describeFailure(error))
  }
}
