import { isMakingState } from '@vellora/records/making/paid/tool-pause.ts'
import { notFound, refuse } from '../../base/refusal.ts'
import { pages } from '../../domain/pages.ts'
import { pipelineOn, pipelines } from '../../domain/pipelines.ts'
import { goesOutAt, timeCame } from '../../domain/posts/post-times.ts'
import { versionInMaking } from '../../domain/posts/posts.ts'
import { keptUploadedSteps } from '../../domain/posts/remake-place.ts'
import { type Answer, ok } from '../../http/answer.ts'
import type { Area, ComputerCall } from '../../http/route.ts'
import { editorsPost } from './maker-calls.ts'
import { makingJob } from './making-list.ts'

export const manualMakingArea: Area = {
  routes: [
    { method: 'GET', path: '/computer/manual-making/{postId}', access: 'computer', answer: readByHand },
  ],
}

function readByHand(call: ComputerCall): Answer {
  const { service, person, computer } = call
  const post = editorsPost(call)
  const { state, making } = post
  if (post.deleted) {
    const isPipelineGone = !service.store.find(pipelines, { id: post.pipelineId, deletedAt: null })
    refuse(404, isPipelineGone ? 'pipeline_gone' : 'not_found')
  }
  if (state === 'expired') refuse(409, 'slot_came', { state })
  if (post.makerId === null) refuse(409, 'not_making', { state })
  if (post.makerId !== person.id) refuse(403, 'not_maker', { state })
  if (post.autonomy !== 'manual') refuse(409, 'not_manual', { state })
  if (!making || !isMakingState(state)) refuse(409, 'not_making', { state })
  if (post.computerId !== computer.id) refuse(409, 'other_computer', { state })
  if (timeCame(service, post)) refuse(409, 'slot_came', { state })
  const page = service.store.find(pages, { id: post.pageId }) ?? notFound()
  const uploaded = keptUploadedSteps(service, post, versionInMaking(service.store, post.id))
  const hasUploadedVideo = uploaded?.available === true
  return ok({
    post: makingJob(service, post, making),
    pageName: page.name,
    pageColour: page.colour,
    pipelineName: pipelineOn(service.store, page.id, post.pipelineId).name,
    goesOutAt: goesOutAt(service.store, post),
    maker: { id: person.id, username: person.username },
    ...(making.takeOver === 'carry_on' && hasUploadedVideo && { uploaded: true }),
  })
}
