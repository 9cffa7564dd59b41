import { createHash } from 'node:crypto'
import {
  changedSince,
  type SeenPart,
  stampOf,
  stampPart,
} from '@vellora/records/post-sheet/changes/seen-post.ts'
import { captionPlatform } from '@vellora/records/posts/captions/caption-rules.ts'
import { CAPTION_KEYS } from '@vellora/records/posts/captions/platform-texts.ts'
import { publishedCaption } from '@vellora/records/posts/captions/published-captions.ts'
import { publishingTime } from '@vellora/records/posts/publishing-time.ts'
import type { Service } from '../../base/service-context.ts'
import { pipelines } from '../pipelines.ts'
import { picturesOf } from './post-choices.ts'
import { type Place, placesOf, tickedPlaces } from './post-places.ts'
import { nextFreeSlot } from './post-slots.ts'
import { channelGoesOutAt } from './post-times.ts'
import { type Post, type PostVersion, posts, versionFiles } from './posts.ts'
import { sentPost } from './sent-post.ts'

const BETWEEN_CAPTIONS = '-'

/**
 * Changes with all that goes out of a Post and that people can change, so that nobody approves what they have not seen.
 * An approval and a publishing leave it as it is.
 */
export function postStamp(service: Service, post: Post, version: PostVersion): string {
  const { store } = service
  const { number, cover, reel } = version
  const places = placesOf(store, post.id)
  const sent = places.map(place => {
    const { captions: _, withMusic, ...choices } = sentPost(store, post, place)
    // Nobody sees what a platform that is off would be told.
    return { withMusic: withMusic ?? null, choices: place.included ? choices : null }
  })
  const filesOf = (kind: 'video' | 'cover') =>
    store.list(versionFiles, { postId: post.id, version: number, kind }, 'number')
  const files = [...filesOf('video'), ...picturesOf(store, post.id, number)]
  return stampOf({
    captions: CAPTION_KEYS.map(key => hash(publishedCaption(version, key))).join(BETWEEN_CAPTIONS),
    pictures: hash([files.map(({ fileId }) => fileId), reel]),
    cover: hash([filesOf('cover').map(({ fileId }) => fileId), cover]),
    channels: hash(places.map(({ channelId, story, included }) => [channelId, story, included])),
    times: hash(timesOf(service, post, places)),
    choices: hash(sent.map(({ choices }) => choices)),
    music: hash(sent.map(({ withMusic }) => withMusic)),
  })
}

type SeenSince = {
  readonly seen: string
  readonly now: string
  /** The captions of their own that the person sends along. */
  readonly written: readonly string[]
  /** They only save these, so nothing else counts. */
  readonly savesOnly?: boolean
}

/**
 * What of a Post that goes out is another than the person saw. The caption of a Channel that is off does not, and counts
 * only where they wrote one of their own, which would take its place.
 */
export function sentChangedSince(
  { store }: Service,
  { id }: Post,
  { seen, now, written, savesOnly = false }: SeenSince,
): readonly SeenPart[] {
  const [before = [], after = []] = [seen, now].map(stamp =>
    stampPart(stamp, 'captions').split(BETWEEN_CAPTIONS),
  )
  const platforms = savesOnly ? [] : tickedPlaces(store, id).map(({ channel }) => channel.platform)
  const isSentChanged = CAPTION_KEYS.some(
    (key, at) =>
      before[at] !== after[at] && (platforms.includes(captionPlatform(key)) || written.includes(key)),
  )
  return changedSince(seen, now).filter(part => (part === 'captions' ? isSentChanged : !savesOnly))
}

/** Whether the free Slot that a Clip's person saw, and all up to the one that is free now, went to Clips that they approved. */
export function tookSlotsThemselves(service: Service, post: Post, personId: string, seen: string): boolean {
  const { store } = service
  const pipeline = store.find(pipelines, { id: post.pipelineId })
  const free = pipeline && nextFreeSlot(service, pipeline, post.id)?.at
  const taken = store
    .list(posts, { pipelineId: post.pipelineId, state: 'scheduled' })
    .map(other => ({ at: publishingTime(other), by: other.approved?.by }))
    .filter(({ at }) => free !== undefined && at < free)
  const seenAt = taken.find(({ at }) => hash([at]) === stampPart(seen, 'times'))?.at
  return seenAt !== undefined && taken.every(({ at, by }) => at < seenAt || by === personId)
}

/** A Clip waits for its Pipeline's next free Slot, which gives its Channels their times. */
function timesOf(service: Service, post: Post, places: readonly Place[]): readonly unknown[] {
  if (!post.clip) return places.map(place => channelGoesOutAt(post, place))
  const pipeline = service.store.find(pipelines, { id: post.pipelineId })
  const isWaiting = pipeline && post.state === 'needs_approval'
  return [isWaiting ? nextFreeSlot(service, pipeline, post.id)?.at : publishingTime(post)]
}

function hash(value: unknown): string {
  return createHash('sha256').update(JSON.stringify(value)).digest('hex').slice(0, 12)
}
