import { readIsoTime } from '@vellora/records/core/calendar-days.ts'
import { fieldsOf, isAbsent } from '@vellora/records/core/parsed.ts'
import type { MakeNewPostRefusal } from '@vellora/records/post-sheet/changes/post-pull-back.ts'
import { invalid, refuse } from '../../base/refusal.ts'
import type { Service } from '../../base/service-context.ts'
import { pipelineOn, slotPlanOf } from '../../domain/pipelines.ts'
import { slotAt } from '../../domain/posts/pipeline-places.ts'
import { addPost } from '../../domain/posts/post-slots.ts'
import { type Post, postOn, posts } from '../../domain/posts/posts.ts'
import { type Answer, ok } from '../../http/answer.ts'
import type { Area, PageCall } from '../../http/route.ts'

/** A new Post in the place of a deleted one. */
export const makeNewArea: Area = {
  routes: [
    { method: 'POST', path: '/pages/{pageId}/posts/{postId}/make-new', access: 'editor', answer: makeNew },
  ],
}

/** In its Slot, or at a time that was picked, which is all that is left once the Slot has passed. */
function makeNew({ service, page, path, body }: PageCall): Answer {
  const { store, live, now } = service
  const post = postOn(store, page.id, path('postId'))
  const pipeline = pipelineOn(store, page.id, post.pipelineId)
  const { at } = fieldsOf(body)
  const picked = isAbsent(at) ? undefined : (readIsoTime(at) ?? invalid([{ field: 'at', rule: 'invalid' }]))
  const isAhead = Date.parse(post.slotAt) > now()
  if (!isFree(service, post)) refuseNew('not_deleted')
  if (picked !== undefined && picked <= now()) refuseNew('time_passed')
  if (picked === undefined && !isAhead) refuseNew('slot_passed')
  if (pipeline.state !== 'live' || pipeline.madeFrom === 'clips') refuseNew('pipeline_not_making')
  const slot = isAhead ? slotAt(slotPlanOf(store, pipeline), post.slotAt) : undefined
  if (isAhead && !slot) refuseNew('slot_gone')
  const publishAt = picked === undefined ? null : new Date(picked).toISOString()
  const place = { slotAt: post.slotAt, publishAt }
  // The Slot's own times for some Channels would come before a picked one.
  store.transaction(() => addPost(service, pipeline, place, picked === undefined ? slot : undefined))
  live.changed(page.id, 'posts')
  return ok()
}

/** Whether nothing but deleted Posts is in a Post's Slot. */
function isFree({ store }: Service, { pipelineId, slotAt }: Post): boolean {
  return store.list(posts, { pipelineId, slotAt }).every(({ deleted }) => deleted !== null)
}

function refuseNew(refusal: MakeNewPostRefusal): never {
  refuse(409, refusal)
}
