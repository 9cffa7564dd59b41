import type { MakingProgress } from '@vellora/records/making/making-progress.ts'
import type { MakingSteps } from '@vellora/records/making/making-steps.ts'
import { BEING_MADE_STATES, type PostState } from '@vellora/records/posts/post-states.ts'
import { makingRing, type RingState } from '../logic/posts/making-ring.ts'
import { usePostMakingPlan } from './making-plan.ts'
import { useMakingClock, useMakingEvent } from './making-progress-store.ts'

export type RingPost = {
  readonly id: string
  readonly pageId: string
  readonly pipelineId: string
  readonly state: PostState
}

/** The ring of a Post that this Computer makes; `undefined` for any other. It renders its caller each second. */
export function useMakingRing({ id, pageId, pipelineId, state }: RingPost): RingState | undefined {
  const latest = useMakingEvent(id)
  // The last event of a making that stopped is kept, also after the Post has moved on.
  const isCurrent = BEING_MADE_STATES.includes(state) || (state === 'failed' && latest?.outcome === 'failed')
  const event = isCurrent ? latest : undefined
  const plan = usePostMakingPlan(event ? { pageId, pipelineId, postId: id, version: event.version } : null)
  const now = useMakingClock(event?.phase === 'started' || event?.phase === 'working')
  return event && ringStateOf(event, plan, now)
}

export function ringStateOf(event: MakingProgress, plan: MakingSteps | null, now: number): RingState {
  return makingRing({ event, steps: plan?.steps, learned: plan?.learned ?? [], now })
}
