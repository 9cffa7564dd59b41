import { isCount } from '../core/parsed.ts'
import { type Read, readerOf } from '../core/shape.ts'
import { BEING_MADE_STATES } from '../posts/post-states.ts'
import type { PipelinePost } from './pipelines-list.ts'

/** How many of a paused Pipeline's Posts are finished all the same, wait until it is resumed, and go out. */
export const readPausedPosts = readerOf({ finished: isCount, waiting: isCount, scheduled: isCount })
export type PausedPosts = Read<typeof readPausedPosts>

export function pausedPosts(posts: readonly Pick<PipelinePost, 'state' | 'notBegun'>[]): PausedPosts {
  const made = posts.filter(({ state }) => BEING_MADE_STATES.includes(state))
  const waiting = made.filter(({ notBegun }) => notBegun).length
  return {
    finished: made.length - waiting,
    waiting,
    scheduled: posts.filter(({ state }) => state === 'scheduled').length,
  }
}
