import { type MakingPost, makingJobKey } from './making-post.ts'

/** The making jobs of this Computer: one at a time, the others in the order of their deadlines. */
export type MakingQueue = {
  readonly making?: MakingPost
  readonly waiting: readonly MakingPost[]
}

export const EMPTY_QUEUE: MakingQueue = { waiting: [] }

/** Updates the queue from a new list of jobs. The job being made goes on even if the list lacks it. */
export function reconcile(
  { making }: MakingQueue,
  fresh: readonly MakingPost[],
  ended: ReadonlySet<string> = new Set(),
): MakingQueue {
  const known = new Set(ended)
  if (making) known.add(makingJobKey(making))
  const waiting = fresh.filter(post => {
    const key = makingJobKey(post)
    const isNew = !known.has(key)
    known.add(key)
    return isNew
  })
  return { ...(making && { making }), waiting: waiting.toSorted(byDeadline) }
}

export function startNext(queue: MakingQueue): MakingQueue {
  const [making, ...waiting] = queue.waiting
  return queue.making || !making ? queue : { making, waiting }
}

export function finishJob(queue: MakingQueue): MakingQueue {
  return queue.making ? { waiting: queue.waiting } : queue
}

/** Whether the Computer has to stay awake. */
export function staysAwake(queue: MakingQueue): boolean {
  return postsInQueue(queue) > 0
}

export function postsInQueue({ making, waiting }: MakingQueue): number {
  return waiting.length + (making ? 1 : 0)
}

function byDeadline(one: MakingPost, other: MakingPost): number {
  const [first, second] = [deadlineOf(one), deadlineOf(other)]
  if (first !== second) return first < second ? -1 : 1
  if (one.postId === other.postId) return 0
  return one.postId < other.postId ? -1 : 1
}

/** A deadline that does not read comes last. */
function deadlineOf({ deadline }: MakingPost): number {
  const moment = Date.parse(deadline)
  return Number.isNaN(moment) ? Infinity : moment
}
