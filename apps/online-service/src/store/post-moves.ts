import { canChangePostState, type PostState } from '@vellora/records/posts/post-states.ts'
import type { Service } from '../frame/service-parts.ts'
import { type Post, posts } from './posts.ts'

export function canMove({ state, autonomy }: Post, to: PostState): boolean {
  return canChangePostState(state, to, { autonomy })
}

/** Moves a Post on and gives it as it is then. What a state no longer needs goes with the move. */
export function movePost(
  { store, live, now }: Service,
  post: Post,
  to: PostState,
  changes: Partial<Omit<Post, 'id' | 'state' | 'since'>> = {},
): Post {
  if (!canMove(post, to)) throw new Error(`A Post that is ${post.state} does not become ${to}.`)
  const moved = { state: to, since: new Date(now()).toISOString(), wait: null, failure: null, ...changes }
  store.change(posts, { id: post.id }, moved)
  live.changed(post.pageId, 'posts')
  return { ...post, ...moved }
}

/** Changes what a Post holds and leaves it in its state. */
export function changePost(
  { store, live }: Service,
  post: Post,
  changes: Partial<Omit<Post, 'id' | 'state' | 'since'>>,
): Post {
  store.change(posts, { id: post.id }, changes)
  live.changed(post.pageId, 'posts')
  return { ...post, ...changes }
}
