import type { PostTiming } from '@vellora/records/calendar/calendar-drag.ts'
import { addDays, dayInZone } from '@vellora/records/core/calendar-days.ts'
import { instantOnClock } from '@vellora/records/pipelines/cadence/slots.ts'
import { loginEnded } from '@vellora/records/posts/post-channels.ts'
import {
  approvalEndsAt,
  channelPublishingTime,
  namedTime,
  type PostTimes,
  publishingTime,
} from '@vellora/records/posts/publishing-time.ts'
import type { Store } from '../../base/database.ts'
import { isUntried, type PlaceNow } from './post-places.ts'
import { type Post, type PostChannelRow, postChannels, posts } from './posts.ts'

/** On the Page's clock. */
const EVENING = '21:00'

/** When the first of a Post's Channels publishes it; by then it has to be made. */
export function goesOutAt(store: Store, post: Pick<Post, 'id' | 'slotAt' | 'publishAt'>): string {
  const ticked = store.list(postChannels, { postId: post.id, included: true })
  const channelTimes = ticked.map(({ publishAt }) => publishAt)
  return approvalEndsAt({ ...post, ...(channelTimes.length > 0 && { channelTimes }) })
}

/** The one time that the Calendar names for a Post. */
export function namedTimeOf(post: PostTimes, places: readonly PlaceNow[]): string {
  const reached = places.filter(place => place.included && !(isUntried(place) && loginEnded(place)))
  return namedTime(
    publishingTime(post),
    reached.map(place => channelPublishingTime(place, publishingTime(post))),
  )
}

/** The one at which a Post goes out next, as Home and the Pipelines name it: some of its Channels may have it already. */
export function nextTimeOf(post: PostTimes, places: readonly PlaceNow[]): string | undefined {
  const ahead = places.filter(place => place.included && isUntried(place) && !loginEnded(place))
  return ahead.length > 0 ? namedTimeOf(post, ahead) : undefined
}

/** The time that the bell names: the Post's own, but for a Clip the one at which it is let go. */
export function bellTime(post: Pick<Post, 'slotAt' | 'publishAt' | 'clip'>): string {
  return post.clip ? post.slotAt : publishingTime(post)
}

export function channelGoesOutAt(post: Post, row: PostChannelRow): string {
  return channelPublishingTime(row, publishingTime(post))
}

/** Whether a Post's time has come. A test Post has none. */
export function timeCame({ store, now }: { readonly store: Store; readonly now: () => number }, post: Post) {
  return !post.trial && Date.parse(goesOutAt(store, post)) <= now()
}

/** From when on the evening OK picks a Post up: the evening before its first Channel publishes it. */
export function eveningBefore(store: Store, post: Post, timeZone: string): number {
  const day = dayInZone(goesOutAt(store, post), timeZone)
  return Date.parse(instantOnClock(timeZone, addDays(day, -1), EVENING))
}

/** A Channel's Story goes out with its Reel, so each Channel has one time. */
export function timingOf(store: Store, { id, publishAt }: Post): PostTiming {
  const rows = store.list(postChannels, { postId: id, story: false })
  return { publishAt, channels: rows.map(row => ({ channelId: row.channelId, publishAt: row.publishAt })) }
}

export function setTiming(store: Store, { id }: Post, { publishAt, channels }: PostTiming): void {
  store.change(posts, { id }, { publishAt })
  for (const { channelId, publishAt: at } of channels) {
    store.change(postChannels, { postId: id, channelId }, { publishAt: at })
  }
}
