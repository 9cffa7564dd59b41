import type { RuleResult } from '@vellora/records/core/parsed.ts'
import { isPastEndDate } from '@vellora/records/pipelines/end-date.ts'
import { checkGoLive, type GoLiveRule } from '@vellora/records/pipelines/trial-post.ts'
import type { Service } from '../../base/service-context.ts'
import { channelsOf, type Pipeline, pipelines, slotPlanOf } from '../pipelines.ts'
import { syncSlots } from './post-slots.ts'
import { trialPostOf } from './posts.ts'

export function mayGoLive({ store, now }: Service, pipeline: Pipeline): RuleResult<undefined, GoLiveRule> {
  return checkGoLive({
    state: pipeline.state,
    channels: channelsOf(store, pipeline),
    cadenceRows: pipeline.cadence.length,
    endDateGone: isPastEndDate(pipeline.endsOn, now(), slotPlanOf(store, pipeline).pageTimeZone),
    trialPost: trialPostOf(store, pipeline.id)?.state ?? null,
    clips: pipeline.madeFrom === 'clips',
  })
}

/** Once its test Post is made. A Pipeline that lacks something by now stays off, and says what. */
export function turnOnIfPromised(service: Service, pipelineId: string): void {
  const { store, live } = service
  const pipeline = store.find(pipelines, { id: pipelineId, liveWhenTested: true })
  if (!pipeline) return
  const state = mayGoLive(service, pipeline).ok ? 'live' : pipeline.state
  store.change(pipelines, { id: pipelineId }, { state, liveWhenTested: false })
  syncSlots(service, pipelineId)
  live.changed(pipeline.pageId, 'pipelines')
}
