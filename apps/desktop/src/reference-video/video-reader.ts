import type { ReferenceVideo } from '@vellora/records/planning/reference/reference-video.ts'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import type { FfmpegPrograms } from '../programs/find-ffmpeg.ts'
import type { StepExecutor } from '../runner/run-types.ts'
import { type ReadingResult, readReferenceVideo } from '../steps/media-steps/reference-reading.ts'

/** Reads the style of a video that a Member likes. What no second try would mend is an answer, not a failure. */
export function videoReader({
  ffmpeg,
  ai,
}: {
  readonly ffmpeg: () => Promise<FfmpegPrograms>
  readonly ai: StepExecutor
}) {
  return async ({ path }: Pick<ReferenceVideo, 'path'>, signal: AbortSignal): Promise<ReadingResult> => {
    try {
      return await readReferenceVideo({ file: path, ffmpeg: await ffmpeg(), ai, signal })
    } catch (error) {
      if (error instanceof PermanentStepFailure)
        return { ok: false, why: 'unreadable', sentence: error.message }
      throw error
    }
  }
}
