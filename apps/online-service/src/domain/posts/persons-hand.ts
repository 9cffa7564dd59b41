import type { Store } from '../../base/database.ts'
import { type Pipeline, slotPlanOf } from '../pipelines.ts'
import { ownTimeAfter, slotAt } from './pipeline-places.ts'
import { choicesOf, pictureOrders } from './post-choices.ts'
import { type Post, type PostVersion, postChannels, postVersions } from './posts.ts'

/** Whether a person changed something of a Post that Autopilot makes. `pipeline` has the Cadence that the Post came with. */
export function hasPersonsHand(store: Store, post: Post, pipeline: Pipeline): boolean {
  const { id: postId, approved, publishAt } = post
  const { musicOff, tiktok } = choicesOf(store, postId)
  const versions = store.list(postVersions, { postId })
  return (
    approved !== null ||
    publishAt !== null ||
    musicOff ||
    tiktok.length > 0 ||
    store.count(pictureOrders, { postId }) > 0 ||
    versions.some(isChanged) ||
    isSentElsewhere(store, post, pipeline)
  )
}

/** Nobody but a person asks for another Version. */
function isChanged({ number, editedCaptions, cover, redo }: PostVersion): boolean {
  const isOwnCover = cover?.source === 'frame' || cover?.source === 'upload'
  return number > 1 || Object.keys(editedCaptions).length > 0 || isOwnCover || redo !== null
}

/** Best time gives the Channels times of their own, too, so with it those say nothing about people. */
function isSentElsewhere(
  store: Store,
  { id: postId, slotAt: at, plannedAt }: Post,
  pipeline: Pipeline,
): boolean {
  const slot = slotAt(slotPlanOf(store, pipeline), at)
  const planned = plannedAt === null ? 0 : Date.parse(plannedAt)
  return store
    .list(postChannels, { postId })
    .some(
      ({ channelId, included, publishAt }) =>
        !included || (!pipeline.bestTime && publishAt !== ownTimeAfter(planned, slot, channelId)),
    )
}
