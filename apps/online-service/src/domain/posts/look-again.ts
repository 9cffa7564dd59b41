/**
 * A Post that waits for money is tried again now and then: the price may be back where it was, or the account topped up.
 * Where it is not, the Post waits as before, and nobody hears of the look.
 */

import { MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { clamp } from '@vellora/records/core/clamp.ts'
import type { PostState } from '@vellora/records/posts/post-states.ts'
import type { Service } from '../../base/service-context.ts'
import { isOffline } from './makers.ts'
import { type Post, type PostWait, posts } from './posts.ts'

const WAITS_FOR_MONEY = ['waiting_for_tool_credits', 'waiting_for_cost_approval'] as const

const SOONEST_MS = 5 * MINUTE_MS
const LATEST_MS = 30 * MINUTE_MS

export function passMoneyWaits(service: Service): void {
  for (const state of WAITS_FOR_MONEY) {
    for (const post of service.store.list(posts, { state })) {
      const { wait, since, autonomy, computerId } = post
      if (!wait || autonomy === 'manual' || isOffline(service, computerId)) continue
      if (service.now() < nextLookAt(since, wait)) continue
      const look = { state, since, at: new Date(service.now()).toISOString() }
      moveUnheard(service, post, { state: wait.back, wait: { ...wait, look } })
    }
  }
}

/** Puts a Post that is looked at again back into its wait, and returns it as it stands then. */
export function backToWait(service: Service, post: Post, reason: Partial<PostWait> = {}): Post {
  if (!post.wait?.look) return post
  const { look, ...wait } = post.wait
  const { state, since, at } = look
  return moveUnheard(service, post, { state, since, wait: { ...wait, ...reason, lookedAt: at } })
}

/** The wait in which a Post is looked at again. */
export function waitLookedAt({ wait }: Post): PostState | undefined {
  return wait?.look?.state
}

/** The longer it has waited, the longer until the next look. */
function nextLookAt(since: string, { lookedAt = since }: PostWait): number {
  const last = Date.parse(lookedAt)
  return last + clamp((last - Date.parse(since)) / 2, SOONEST_MS, LATEST_MS)
}

/** `movePost` would tell the Maker each time. */
function moveUnheard(
  { store, live }: Service,
  post: Post,
  changes: Partial<Pick<Post, 'state' | 'since' | 'wait'>>,
): Post {
  store.change(posts, { id: post.id }, changes)
  live.changed(post.pageId, 'posts')
  return { ...post, ...changes }
}
