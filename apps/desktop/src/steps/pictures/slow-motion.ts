/*
 * Chooses how a clip is doubled: a missing input fails for good before a tool is picked, and the
 * FFmpeg way is wrapped in a function so that it starts only when RIFE is not picked or has to
 * hand over.
 */
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { isFile } from '../../files/is-file.ts'
import { orElseTheFreeWay, pickSlowMotionTool } from '../../programs/vulkan-check.ts'
import { slowMotionWithFfmpeg } from './slow-motion-ffmpeg.ts'
import type { SlowMotionJob, SlowMotionResult } from './slow-motion-job.ts'
import { slowMotionWithRife } from './slow-motion-rife.ts'

/** Makes a clip twice as long, on the graphics card where that works. */
export async function slowMotion2x(job: SlowMotionJob): Promise<SlowMotionResult> {
  if (!isFile(job.input)) throw new PermanentStepFailure('The clip to slow down is not there.')
  const theFreeWay = () => slowMotionWithFfmpeg(job)
  if ((await pickSlowMotionTool(job.signal)) === 'ffmpeg') return theFreeWay()
  return orElseTheFreeWay(() => slowMotionWithRife(job), theFreeWay)
}
