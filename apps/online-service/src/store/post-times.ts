import { approvalEndsAt } from '@vellora/records/posts/post-slot.ts'
import type { Store } from './database.ts'
import { type Post, type PostChannelRow, postChannels } from './posts.ts'

/** When the first of a Post's Channels publishes it; by then it has to be made. */
export function goesOutAt(store: Store, post: Post): string {
  const ticked = store.list(postChannels, { postId: post.id, included: true })
  const channelTimes = ticked.map(({ publishAt }) => publishAt)
  return approvalEndsAt({ ...post, ...(channelTimes.length > 0 && { channelTimes }) })
}

export function channelGoesOutAt({ slotAt, publishAt }: Post, row: PostChannelRow): string {
  return row.publishAt ?? publishAt ?? slotAt
}

/** Whether a Post's time has come. A test Post has none. */
export function timeCame({ store, now }: { readonly store: Store; readonly now: () => number }, post: Post) {
  return !post.trial && Date.parse(goesOutAt(store, post)) <= now()
}
