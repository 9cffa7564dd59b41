import type { PipelineSettings } from '@vellora/records/pipelines/pipeline-settings.ts'
import { type Answer, ok } from '../frame/answer.ts'
import type { PageCall } from '../frame/route.ts'
import type { Area } from '../frame/service-context.ts'
import { pipelineAsked } from './pipeline-asked.ts'

const SETTINGS = '/pages/{pageId}/pipelines/{pipelineId}/settings'

/** How a Pipeline's Posts are made, and what they may cost. */
export const pipelineSettingsArea: Area = {
  routes: [{ method: 'GET', path: SETTINGS, access: 'viewer', answer: showSettings }],
}

function showSettings(call: PageCall): Answer {
  const pipeline = pipelineAsked(call)
  const { id: pipelineId, pageId, autonomy, creditCaps, fixCap, ai, bestTime, madeFrom } = pipeline
  const { format, picturesFrom, picturesTo, storyKind, alsoStory } = pipeline
  return ok({
    ...{ pageId, pipelineId, autonomy, creditCaps, fixCap, ai, bestTime },
    ...{ format, picturesFrom, picturesTo, storyKind, alsoStory },
    ...(madeFrom === 'clips' && { madeFrom }),
  } satisfies PipelineSettings)
}
