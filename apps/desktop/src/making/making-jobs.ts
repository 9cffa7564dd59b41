import { type MakingPost, makingJobKey } from '@vellora/records/making/making-post.ts'
import {
  EMPTY_QUEUE,
  finishJob,
  type MakingQueue,
  reconcile,
  startNext,
} from '@vellora/records/making/making-queue.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { createDeferredJobs } from './deferred-jobs.ts'
import type { MakingOutcome } from './process/worker-protocol.ts'

/** The waits after a job's first and second end without a result. The third gives it up. */
const NOT_MADE_RETRY_MS = [120_000, 600_000]

export type MakingJobs = {
  readonly queue: () => MakingQueue
  /** The job being made, then the waiting ones. */
  readonly queued: () => readonly MakingPost[]
  /** Takes all that this Computer is to make now. `resumed` are those whose Tool Account is signed in again. */
  readonly setPosts: (posts: readonly MakingPost[], resumed?: readonly MakingPost[]) => void
  readonly startNext: () => void
  /** Ends every job of the Post, and settles when the running one has ended. */
  readonly cancel: (postId: string) => Promise<void>
  /** Drops the waiting jobs, and settles when the running one has ended. */
  readonly stop: () => Promise<void>
}

type MakingJobsDeps = {
  /** Must not reject. */
  readonly make: (post: MakingPost, signal: AbortSignal) => Promise<MakingOutcome>
  readonly stopping: AbortSignal
  readonly now: () => number
  readonly warn: (line: string) => void
  /** Reports as Failed a job that never got made. */
  readonly giveUp: ((post: MakingPost, reason: string) => Promise<void>) | undefined
  /** A job that ended without a result waits to begin again, or no longer does. */
  readonly waitsAgain: ((post: MakingPost, isWaiting: boolean) => void) | undefined
  /** A job begins to wait for its turn. */
  readonly onQueued: ((post: MakingPost) => void) | undefined
  /** Looks again at what may start. */
  readonly onChange: () => void
}

/** The queue of the Posts to make, the earliest deadline first, and what becomes of each job that has ended. */
export function createMakingJobs(deps: MakingJobsDeps): MakingJobs {
  const { make, stopping, now, warn, giveUp, waitsAgain, onQueued, onChange } = deps
  const deferred = createDeferredJobs(now, () => setPosts(lastPosts))
  /** Jobs that are over, though the online list may still have them. */
  const ended = new Set<string>()
  /** Jobs that were resumed while they were still running. */
  const resumedMeanwhile = new Set<string>()
  const notMadeTries = new Map<string, number>()
  let queue = EMPTY_QUEUE
  let lastPosts: readonly MakingPost[] = []
  let running: { readonly cancelling: AbortController; readonly done: Promise<void> } | undefined

  const queued = () => (queue.making ? [queue.making, ...queue.waiting] : queue.waiting)

  function setPosts(posts: readonly MakingPost[], resumed: readonly MakingPost[] = []) {
    if (stopping.aborted) return
    const before = lastPosts
    lastPosts = posts
    for (const key of resumed.map(makingJobKey)) {
      ended.delete(key)
      if (queue.making && key === makingJobKey(queue.making)) resumedMeanwhile.add(key)
    }
    endReplaced(posts)
    const listed = new Set(posts.map(makingJobKey))
    for (const known of [ended, notMadeTries]) {
      for (const key of known.keys()) if (!listed.has(key)) known.delete(key)
    }
    for (const post of before) {
      const key = makingJobKey(post)
      if (deferred.has(key) && !listed.has(key)) waitsAgain?.(post, false)
    }
    deferred.release((key, isDue) => isDue || !listed.has(key))
    const free = posts.filter(post => !deferred.has(makingJobKey(post)))
    const known = new Set(queued().map(makingJobKey))
    queue = reconcile(queue, free, ended)
    // A Recipe that is saved anew makes another job of a Post that is being made.
    const isNew = (post: MakingPost) => !known.has(makingJobKey(post)) && post.postId !== queue.making?.postId
    for (const post of queue.waiting.filter(isNew)) onQueued?.(post)
    onChange()
  }

  /** A remake that was stopped must not go on under the one that was asked for after it. */
  function endReplaced(posts: readonly MakingPost[]) {
    const { making } = queue
    const next = making && posts.find(({ postId }) => postId === making.postId)
    const isReplaced = next?.pickedUpAt !== making?.pickedUpAt
    if (next && isReplaced && makingJobKey(next) !== makingJobKey(making)) running?.cancelling.abort()
  }

  function start(post: MakingPost) {
    queue = startNext(queue)
    const cancelling = new AbortController()
    const signal = AbortSignal.any([stopping, cancelling.signal])
    const done = make(post, signal).then(outcome => {
      settle(post, outcome, signal.aborted)
      running = undefined
      queue = finishJob(queue)
      onChange()
    })
    running = { cancelling, done }
  }

  /** Decides whether a job is over, deferred, or free to be queued by the next list. */
  function settle(post: MakingPost, outcome: MakingOutcome, isCancelled: boolean) {
    const key = makingJobKey(post)
    const carriesOn = resumedMeanwhile.delete(key) && outcome.kind === 'tool_paused'
    const tries = notMadeTries.get(key) ?? 0
    notMadeTries.delete(key)
    if (outcome.kind === 'not_made') warn(`Post ${post.postId} was not made: ${outcome.reason}`)
    if (outcome.kind === 'stopped' || carriesOn || stopping.aborted) return
    if (isCancelled) return markEnded(key)
    if (outcome.kind === 'paused') return deferred.defer(key, Date.parse(outcome.resumesAt))

    const retryMs = outcome.kind === 'not_made' ? NOT_MADE_RETRY_MS[tries] : undefined
    if (retryMs !== undefined) {
      notMadeTries.set(key, tries + 1)
      waitsAgain?.(post, true)
      return deferred.defer(key, now() + retryMs)
    }
    markEnded(key)
    if (outcome.kind === 'not_made') void reportGivenUp(post, outcome.reason)
  }

  /** Remembered only while the list still has the job: one that comes back later is a new one. */
  function markEnded(key: string) {
    if (lastPosts.some(post => makingJobKey(post) === key)) ended.add(key)
  }

  async function reportGivenUp(post: MakingPost, reason: string) {
    try {
      await giveUp?.(post, reason)
    } catch (error) {
      warn(
        `Post ${post.postId} could not be told as failed, so it is made again when Vellora starts: ${describeFailure(error)}`,
      )
    }
  }

  return {
    queue: () => queue,
    queued,
    setPosts,
    startNext() {
      const [next] = queue.waiting
      if (next && !queue.making) start(next)
    },
    async cancel(postId) {
      const deferredPosts = lastPosts.filter(post => deferred.has(makingJobKey(post)))
      const keys = new Set(
        [...queued(), ...deferredPosts].filter(post => post.postId === postId).map(makingJobKey),
      )
      for (const key of keys) {
        markEnded(key)
        notMadeTries.delete(key)
      }
      for (const post of deferredPosts) if (post.postId === postId) waitsAgain?.(post, false)
      deferred.release(key => keys.has(key))
      queue = { ...queue, waiting: queue.waiting.filter(post => post.postId !== postId) }
      if (queue.making?.postId !== postId) return
      running?.cancelling.abort()
      await running?.done
    },
    async stop() {
      deferred.release(() => true)
      queue = { ...queue, waiting: [] }
      await running?.done
    },
  }
}
