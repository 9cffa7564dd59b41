import type { PostChannelState } from '@vellora/records/posts/post-channels.ts'
import { canChangePostState, type PostState } from '@vellora/records/posts/post-states.ts'
import type { Service } from '../../base/service-context.ts'
import { platformRulesOf } from '../pipeline-looks.ts'
import { clipLetGoAt } from './clips.ts'
import { notifyOfMove } from './post-news.ts'
import { type Post, postChannels, posts } from './posts.ts'

/** What the Channels that have not gone out yet follow their Post to. */
const CHANNEL_STATES: Readonly<Partial<Record<PostState, PostChannelState>>> = {
  needs_approval: 'waiting',
  scheduled: 'scheduled',
  expired: 'expired',
}

/** A remake that stopped or was let go goes on as a remake, which the moves of a Post that is made anew don't know. */
export function canMove(post: Post, to: PostState): boolean {
  const { state, autonomy } = post
  const remadeAgain =
    (state === 'failed' || state === 'unclaimed') && to === 'changes_requested' && isRemade(post)
  return remadeAgain || canChangePostState(state, to, { autonomy })
}

/** A remake comes back to a person also after its time, so no stop in it takes anything away that was made. */
export function isRemade({ making }: Post): boolean {
  return making !== null && making.work.kind !== 'make'
}

/**
 * Moves a Post on, notifies its people, and returns the Post as it is then. What its last state waited for or failed at
 * goes with the move. `by` is the person who moved it.
 */
export function movePost(
  service: Service,
  post: Post,
  to: PostState,
  changes: Partial<Omit<Post, 'id' | 'state' | 'since'>> = {},
  by?: string,
): Post {
  if (!canMove(post, to)) throw new Error(`A Post that is ${post.state} does not become ${to}.`)
  const { store, live, now } = service
  // Its hours begin anew, and the next approval finds it another Slot.
  const clipWaits = to === 'needs_approval' && post.clip !== null
  const moved = {
    state: to,
    since: new Date(now()).toISOString(),
    wait: null,
    failure: null,
    ...(to === 'scheduled' && { platformRules: platformRulesOf(store, post.pipelineId) }),
    ...(to === 'needs_approval' && { platformRules: null }),
    ...(clipWaits && { slotAt: clipLetGoAt(now()), publishAt: null }),
    ...changes,
  }
  return store.transaction(() => {
    store.change(posts, { id: post.id }, moved)
    if (clipWaits) store.change(postChannels, { postId: post.id }, { publishAt: null })
    const channelState = CHANNEL_STATES[to]
    for (const state of ['waiting', 'scheduled'] as const) {
      if (channelState) store.change(postChannels, { postId: post.id, state }, { state: channelState })
    }
    const after = { ...post, ...moved }
    notifyOfMove(service, post, after, by)
    live.changed(post.pageId, 'posts')
    return after
  })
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
