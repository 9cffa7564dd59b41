import { TRIAL_STUCK_STATES } from '@vellora/records/pipelines/trial-post.ts'
import { BEING_MADE_STATES } from '@vellora/records/posts/post-states.ts'
import type { Service } from '../../base/service-context.ts'
import { testUnderWay } from '../../domain/pipeline-builds.ts'
import { isAwayFor } from '../../domain/posts/makers.ts'
import { makingStepNow } from '../../domain/posts/post-sheet.ts'
import { thumbnailOf } from '../../domain/posts/post-thumbnails.ts'
import { latestVersion, type Post, trialPostOf } from '../../domain/posts/posts.ts'
import { withSum } from '../../domain/posts/spent.ts'
import { spentSoFar } from '../../domain/posts/spent-so-far.ts'
import { type Answer, ok } from '../../http/answer.ts'
import type { Area, PageCall } from '../../http/route.ts'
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
  const { service, page, session } = call
  const pipeline = pipelineAsked(call)
  const { id: pipelineId } = pipeline
  const post = trialPostOf(service.store, pipelineId)
  const underWay = testUnderWay(service, pipeline, session.computerId)
  const maker = underWay?.stage === 'making' ? underWay.maker : undefined
  const answer = post && {
    ...trialPost(service, post, session.computerId),
    ...(BEING_MADE_STATES.includes(post.state) && {
      maker,
      progress: makingStepNow(service, post),
      thenLive: pipeline.liveWhenTested || undefined,
    }),
  }
  return ok({ pageId: page.id, pipelineId, trialPost: answer ?? null })
}

function trialPost(service: Service, post: Post, askingComputer: string | null) {
  const { store } = service
  const { id, state, failure, wait, computerId } = post
  const isStuck = TRIAL_STUCK_STATES.includes(state) && isAwayFor(service, computerId, askingComputer)
  return {
    id,
    state,
    ...withSum(spentSoFar(store, post).spent),
    made: versionMade(service, post),
    ...thumbnailOf(store, post),
    ...(isStuck && { stuck: true }),
    ...(failure && { failure: { step: failure.step.name, why: failure.why, whyHe: failure.whyHe } }),
    ...(wait?.pause && { pause: { ...wait.pause, step: wait.pause.step.name } }),
  }
}

function versionMade({ store }: Service, { id }: Post) {
  const version = latestVersion(store, id)
  if (!version) return null
  const { number, lengthSeconds, checks, madeFiles } = version
  return madeFiles ? { number, files: madeFiles } : { number, lengthSeconds, checks }
}
