import {
  type ChannelSlot,
  nextChannelSlots,
  type SlotPlan,
} from '@vellora/records/pipelines/cadence/slots.ts'
import { formatAllowsPlatform } from '@vellora/records/posts/pipeline-format.ts'
import type { Store } from '../../base/database.ts'
import type { Service } from '../../base/service-context.ts'
import { channelsOf, type Pipeline } from '../pipelines.ts'
import { type Post, type PostChannelRow, postChannels } from './posts.ts'

type Clocked = Pick<Service, 'store' | 'now'>
type Place = Pick<PostChannelRow, 'channelId' | 'story'>

/**
 * Gives a Post that nobody has its Pipeline's Channels. One that it had already keeps what people chose for it there,
 * and its time where that is not the one of the Slot as it was before.
 */
export function giveChannels(
  { store, now }: Clocked,
  post: Post,
  pipeline: Pipeline,
  slot?: ChannelSlot,
  slotBefore?: ChannelSlot,
): void {
  const before = store.list(postChannels, { postId: post.id })
  store.remove(postChannels, { postId: post.id })
  for (const place of placesIn(store, pipeline)) {
    const timed = before.find(isPlace({ ...place, story: false }))?.publishAt ?? null
    const isGiven = timed !== null && timed !== ownTimeIn(slotBefore, place.channelId)
    const added = newPlace(post, place, now(), slot)
    const { included, facts } = before.find(isPlace(place)) ?? added
    store.insert(postChannels, { ...added, included, facts, ...(isGiven && { publishAt: timed }) })
  }
}

/** A Post that somebody has picked up keeps its times: only the Channels that came or went since change. */
export function followChannels(
  { store, now }: Clocked,
  post: Post,
  pipeline: Pipeline,
  slot?: ChannelSlot,
): void {
  const places = placesIn(store, pipeline)
  const before = store.list(postChannels, { postId: post.id })
  for (const { postId, channelId, story } of before.filter(row => !places.some(isPlace(row)))) {
    store.remove(postChannels, { postId, channelId, story })
  }
  for (const place of places.filter(place => !before.some(isPlace(place)))) {
    const { included, publishAt } = before.find(isPlace({ ...place, story: false })) ?? {}
    const ofReel = included !== undefined && { included, publishAt }
    store.insert(postChannels, { ...newPlace(post, place, now(), slot), ...ofReel })
  }
}

/** The Slot that a Cadence has at a moment, if any. */
export function slotAt(plan: SlotPlan, at: string): ChannelSlot | undefined {
  return nextChannelSlots(plan, Date.parse(at), 1).find(slot => slot.at === at)
}

/** A Channel's time in a Slot, where it is not the Slot's. */
export function ownTimeIn(slot: ChannelSlot | undefined, channelId: string): string | null {
  const at = slot?.channels.find(channel => channel.channelId === channelId)?.at ?? null
  return at === slot?.at ? null : at
}

/** The same for a Post that comes to the Slot at a moment: a time that has passed by then is left out. */
export function ownTimeAfter(
  moment: number,
  slot: ChannelSlot | undefined,
  channelId: string,
): string | null {
  const own = ownTimeIn(slot, channelId)
  return own !== null && Date.parse(own) > moment ? own : null
}

function placesIn(store: Store, pipeline: Pipeline): readonly Place[] {
  const isStoryToo = pipeline.format === 'reel' && pipeline.alsoStory
  return channelsOf(store, pipeline).flatMap(({ id: channelId, platform }) => [
    { channelId, story: false },
    ...(isStoryToo && formatAllowsPlatform('story', platform) ? [{ channelId, story: true }] : []),
  ])
}

function newPlace(
  { id: postId, publishAt }: Post,
  place: Place,
  now: number,
  slot?: ChannelSlot,
): PostChannelRow {
  return {
    postId,
    ...place,
    included: true,
    state: 'waiting',
    publishAt: publishAt === null ? ownTimeAfter(now, slot, place.channelId) : null,
    publishedAt: null,
    lastError: null,
    facts: {},
    sent: null,
  }
}

function isPlace(wanted: Place): (place: Place) => boolean {
  return ({ channelId, story }) => channelId === wanted.channelId && story === wanted.story
}
