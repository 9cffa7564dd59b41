/** The times that decide when a Post is published. */
export type PostTimes = {
  readonly slotAt: string
  /** The Post's own time, where it was given one in place of its Slot's. */
  readonly publishAt: string | null
}

/** When a Post is published, on all Channels that have no time of their own. */
export function publishingTime({ slotAt, publishAt }: PostTimes): string {
  return publishAt ?? slotAt
}

/** When one Channel publishes a Post that is published at `postTime`. */
export function channelPublishingTime(
  channel: { readonly publishAt: string | null },
  postTime: string,
): string {
  return channel.publishAt ?? postTime
}

/** The one time that is named for a whole Post: its own, or its first Channel's where none publishes at that. */
export function namedTime(postTime: string, channelTimes: readonly string[]): string {
  return channelTimes.includes(postTime) ? postTime : (channelTimes.toSorted()[0] ?? postTime)
}

/** When a Post's approval must have come: the earliest time at which one of its Channels publishes. */
export function approvalEndsAt(
  post: PostTimes & { readonly channelTimes?: readonly (string | null)[] },
): string {
  const postTime = publishingTime(post)
  const times = post.channelTimes?.map(publishAt => channelPublishingTime({ publishAt }, postTime)) ?? []
  return times.sort()[0] ?? postTime
}
