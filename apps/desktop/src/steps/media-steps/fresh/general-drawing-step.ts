import { dirname, join } from 'node:path'
import { sentence } from '@vellora/records/core/sentence.ts'
import { DRAWING_COVER } from '@vellora/records/drawing/drawing-files.ts'
import { coverFrame } from '@vellora/records/drawing/general/cover-frame.ts'
import { parseGeneralDrawingStep } from '@vellora/records/steps/fresh-steps.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import type { StepExecutor } from '../../../runner/run-types.ts'
import type { BlueprintDrawing } from '../../drawing/fresh-drawing.ts'
import { takeFrame } from '../../pictures/cover-frames.ts'
import { writeCoverMoment } from '../../pictures/cover-moment.ts'
import { freshValue } from './fresh-problems.ts'

export type GeneralDrawingDeps = {
  readonly ffmpeg?: FfmpegPrograms
  readonly draw?: BlueprintDrawing
}

/** Has a fresh Recipe's Blueprint drawn, and takes a frame of the video on which its words stand whole as the cover. */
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
    const drawn = await draw(step, context)
    if (!ffmpeg) return

    const moment = coverFrame(drawn) / drawn.fps
    const cover = join(dirname(output), DRAWING_COVER)
    await takeFrame(ffmpeg.ffmpeg, output, moment, cover, signal)
    await writeCoverMoment(cover, moment)
  }
}
