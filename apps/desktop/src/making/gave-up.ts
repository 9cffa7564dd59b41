import { type MakingFailure, makingFailureOf } from '@vellora/records/making/making-failure.ts'
import type { ReportedStep } from '@vellora/records/making/paid/tool-pause.ts'
import type { MakingProgressKeeper } from './making-progress.ts'

/** Where a failure is reported that belongs to no step. */
export const RECIPE_STEP: ReportedStep = { id: 'recipe', name: 'Recipe' }

const GAVE_UP_WHY =
  'Making stopped three times before this step was done. Making this step again usually fixes it.'

/** The failure of a Post whose job kept ending without a result. */
export function gaveUpFailure(step: ReportedStep = RECIPE_STEP): MakingFailure {
  return makingFailureOf({ kind: 'step_failed', step, why: GAVE_UP_WHY })
}

/** Remembers the step that each Post was last heard at, also after its job has ended. */
export function lastStepsHeard(
  progress: Pick<MakingProgressKeeper, 'onChange'>,
): (postId: string) => ReportedStep | undefined {
  const steps = new Map<string, ReportedStep>()
  progress.onChange(change => {
    if (change.kind === 'event') steps.set(change.event.postId, change.event.step)
  })
  return postId => steps.get(postId)
}
