import type { LackingTools } from '@vellora/records/addons/routing/stand-in-making.ts'
import type { MakingProgress, MakingProgressChange } from '@vellora/records/making/making-progress.ts'
import type { MakingSteps } from '@vellora/records/making/making-steps.ts'
import type { LearnedStepTimes } from '@vellora/records/making/step-times.ts'
import { call, callsTo, push, tryCall } from '@vellora/records/window/window-call.ts'
import type { PickUpSource } from './sources/pick-up-source.ts'

type PostArguments = [pageId: string, pipelineId: string, postId: string]

/** The window's calls that pick a Post up, and that make a test Post. */
export const MAKING_CHANNELS = callsTo<PickUpSource>({
  pickUp: 'making:pick-up',
  makeTrial: 'making:make-trial',
  stopTrial: 'making:stop-trial',
})

/** The window's calls about the progress of the Posts that are made on this Computer. */
export const MAKING_PROGRESS_CHANNELS = {
  current: call<[], readonly MakingProgress[]>('making-progress:current'),
  changed: push<MakingProgressChange>('making-progress:changed'),
}

/** The window's call for the steps of a Post. */
export const POST_MAKING_CHANNELS = {
  read: call<[...PostArguments, version: number], MakingSteps | null>('post-making:read'),
}

/** The window's call for how long the steps of a Pipeline's last Posts took. */
export const STEP_TIMES_CHANNELS = {
  learned: call<PostArguments, LearnedStepTimes>('step-times:learned'),
}

/** The window's call for the tools that this Computer lacks, whose steps Stand-ins make. */
export const STAND_IN_CHANNELS = {
  lacking: tryCall<[], LackingTools>('stand-in:lacking'),
}
