import { dirname, join } from 'node:path'
import { sentence } from '@vellora/records/core/sentence.ts'
import { DRAWING_COVER } from '@vellora/records/drawing/drawing-files.ts'
import { parseGeneralDrawingStep } from '@vellora/records/steps/fresh-steps.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { probeMedia } from '../../../programs/probe-media.ts'
import type { StepExecutor } from '../../../runner/run-types.ts'
import { takeFrame } from '../../pictures/cover-frames.ts'
import { writeCoverMoment } from '../../pictures/cover-moment.ts'
import { freshValue } from './fresh-problems.ts'

export type GeneralDrawingDeps = {
  readonly ffmpeg?: FfmpegPrograms
  /** Draws the Post's Blueprint into the step's output. */
  readonly draw?: StepExecutor
}

/** Has a fresh Recipe's Blueprint drawn, and takes the video's middle frame as its cover. */
export function generalDrawingStep({ ffmpeg, draw }: GeneralDrawingDeps): StepExecutor {
  return async (step, context) => {
    const { output, signal } = context
    freshValue(step, parseGeneralDrawingStep(step))
    if (!draw) {
      throw new PermanentStepFailure(
        sentence(
          `Step "{id}" draws the Post's Blueprint with the general Drawing, and nothing here can draw it.`,
          { id: step.id },
        ),
      )
    }
    await draw(step, context)
    if (!ffmpeg) return

    const { video } = await probeMedia(ffmpeg.ffprobe, output, { signal })
    const middle = (video?.seconds ?? 0) / 2
    const cover = join(dirname(output), DRAWING_COVER)
    await takeFrame(ffmpeg.ffmpeg, output, middle, cover, signal)
    await writeCoverMoment(cover, middle)
  }
}
