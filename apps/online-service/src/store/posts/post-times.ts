import { addDays, dayInZone } from '@vellora/records/core/calendar-days.ts'
import { instantOnClock } from '@vellora/records/pipelines/cadence/slots.ts'
import { approvalEndsAt } from '@vellora/records/posts/post-slot.ts'
import type { Store } from '../database.ts'
import { type Post, type PostChannelRow, postChannels } from './posts.ts'

/** On the Page's clock. */
const EVENING = '21:00'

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

/** From when on the evening OK picks a Post up. */
export function eveningBefore({ slotAt }: Post, timeZone: string): number {
  return Date.parse(instantOnClock(timeZone, addDays(dayInZone(slotAt, timeZone), -1), EVENING))
}
