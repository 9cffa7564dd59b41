import { TRIAL_POST_SLOT } from '@vellora/records/posts/post-slot.ts'
import type { Service } from '../base/service-context.ts'
import type { Pipeline } from '../domain/pipelines.ts'
import { letGo } from '../domain/posts/makers.ts'
import { addPost } from '../domain/posts/post-slots.ts'
import type { Post } from '../domain/posts/posts.ts'
import type { DemoMaker } from './maker.ts'
import type { DemoPipelines } from './pipelines.ts'

/** A test Post for each way in which one can stand, but for those of the garden. */
export function addDemoTrials(
  service: Service,
  { drafts }: DemoPipelines,
  { pickUp, make }: DemoMaker,
): void {
  pickUp(addTrial(service, drafts.inMaking))
  make(addTrial(service, drafts.made))
  letGo(service, pickUp(addTrial(service, drafts.stopped)))
}

export function addTrial(service: Service, pipeline: Pipeline): Post {
  return addPost(service, pipeline, { slotAt: TRIAL_POST_SLOT, trial: true, autonomy: 'approve_first' })
}
