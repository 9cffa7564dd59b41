import { TRIAL_STUCK_STATES } from '@vellora/records/pipelines/trial-post.ts'
import { type Answer, ok } from '../../frame/answer.ts'
import type { PageCall } from '../../frame/route.ts'
import type { Area, Service } from '../../frame/service-context.ts'
import { isOffline } from '../../store/posts/makers.ts'
import { thumbnailOf } from '../../store/posts/post-thumbnails.ts'
import { latestVersion, type Post, trialPostOf, versionInMaking } from '../../store/posts/posts.ts'
import { savedSteps } from '../../store/posts/step-results.ts'
import { pipelineAsked } from './pipeline-asked.ts'

/** How a Pipeline's test Post stands. */
export const trialPostArea: Area = {
  routes: [
    {
      method: 'GET',
      path: '/pages/{pageId}/pipelines/{pipelineId}/trial-post',
      access: 'viewer',
      answer: show,
    },
  ],
}

function show(call: PageCall): Answer {
  const { service, page } = call
  const { id: pipelineId } = pipelineAsked(call)
  const post = trialPostOf(service.store, pipelineId)
  return ok({ pageId: page.id, pipelineId, trialPost: post ? trialPost(service, post) : null })
}

function trialPost(service: Service, post: Post) {
  const { store } = service
  const { id, state, failure, wait, computerId } = post
  const isStuck = TRIAL_STUCK_STATES.includes(state) && isOffline(service, computerId)
  return {
    id,
    state,
    creditsUsed: creditsUsed(service, post),
    made: versionMade(service, post),
    ...thumbnailOf(store, post),
    ...(isStuck && { stuck: true }),
    ...(failure && { failure: { step: failure.step.name, why: failure.why } }),
    ...(wait?.pause && { pause: { ...wait.pause, step: wait.pause.step.name } }),
  }
}

/** For the Version that is there and for what its making spent so far. */
function creditsUsed({ store }: Service, { id }: Post): number {
  const steps = savedSteps(store, id, versionInMaking(store, id))
  const spent = steps.reduce((sum, step) => sum + step.creditsUsed, 0)
  return (latestVersion(store, id)?.creditsUsed ?? 0) + Math.round(spent)
}

function versionMade({ store }: Service, { id }: Post) {
  const version = latestVersion(store, id)
  if (!version) return null
  const { number, lengthSeconds, checks, madeFiles } = version
  return madeFiles ? { number, files: madeFiles } : { number, lengthSeconds, checks }
}
