import type { Service } from '../../base/service-context.ts'
import { letGo } from './makers.ts'
import { canMove, movePost } from './post-moves.ts'
import { syncSlots } from './post-slots.ts'
import { postChannels, posts } from './posts.ts'

/** Cancels the Posts of a Pipeline of which nothing went out, but for those that are on their way. */
export function cancelPosts(service: Service, pipelineId: string, by: string): void {
  const { store, now } = service
  syncSlots(service, pipelineId)
  const deleted = { by, at: new Date(now()).toISOString() }
  for (const post of store.list(posts, { pipelineId })) {
    if (store.count(postChannels, { postId: post.id, state: 'published' }) > 0) continue
    const free = post.state === 'changes_requested' ? letGo(service, post, by) : post
    if (canMove(free, 'expired')) movePost(service, free, 'expired', { deleted }, by)
  }
}
