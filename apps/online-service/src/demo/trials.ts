import { TRIAL_POST_SLOT } from '@vellora/records/posts/post-slot.ts'
import type { Service } from '../frame/service-context.ts'
import { letGo } from '../store/makers.ts'
import { movePost } from '../store/post-moves.ts'
import { addPost } from '../store/post-slots.ts'
import { addTrialVersion } from '../store/post-versions.ts'
import type { Post } from '../store/posts.ts'
import type { DemoMaker } from './maker.ts'
import type { DemoPipelines } from './pipelines.ts'

const STEP = { id: 'render', name: 'Render' }
const WHY = 'The video came out without sound.'

/** A test Post for each way in which one can stand. */
export function addDemoTrials(
  service: Service,
  { drafts }: DemoPipelines,
  { pickUp, make }: DemoMaker,
): void {
  const failure = { kind: 'step_failed', step: STEP, why: WHY, tool: null, cap: null } as const
  const files = [
    { step: { id: 'voice', name: 'Voice' }, kind: 'voice', path: 'voice/voice.mp3' },
    { step: STEP, kind: 'page', path: 'render/page.html' },
  ] as const
  const stages: readonly ((post: Post) => unknown)[] = [
    pickUp,
    post => make(post),
    post => addTrialVersion(service, pickUp(post), files, 2),
    post => letGo(service, pickUp(post)),
    post => {
      const at = new Date(service.now()).toISOString()
      movePost(service, pickUp(post), 'failed', { failure: { ...failure, at } })
    },
  ]
  for (const [place, pipeline] of drafts.entries()) {
    const trial = { slotAt: TRIAL_POST_SLOT, trial: true, autonomy: 'approve_first' } as const
    stages[place]?.(addPost(service, pipeline, trial))
  }
}
