import { mkdir, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { DRAWING_COVER } from '@vellora/records/drawing/drawing-files.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { discard, moveOver, remove } from '../../files/move-and-remove.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { stoppedError } from '../../programs/program-failures.ts'
import type { StepContext } from '../../runner/run-types.ts'
import type { ProgressReporter } from '../../runner/step-progress.ts'
import { writeCoverMoment } from '../pictures/cover-moment.ts'
import type { FilmSize } from './compositions/composition.ts'
import { checkVideo, type ExpectedVideo, takeCover } from './finished-video.ts'
import { type RemotionJob, renderWithRemotion } from './remotion-render.ts'
import { type Drawer, renderFolder } from './video-code.ts'

export type RenderStep = {
  readonly step: Step
  readonly context: StepContext
  readonly ffmpeg: FfmpegPrograms
  readonly drawer: Drawer
  readonly frames: number
  readonly expected: ExpectedVideo
  /** `undefined` for a video without a cover. */
  readonly coverSeconds: number | undefined
}

/** A failure after which the work folder stays, for the Member to look at. */
export class KeptWorkFailure extends PermanentStepFailure {}

/** What a render step makes its video with. */
export type RenderWork = {
  /** Removed when the step ends. */
  readonly folder: string
  /** Where the files go that the composition shows, before it is drawn. */
  readonly publicFolder: string
  /** Draws a composition, and returns the path of the video without sound. */
  readonly draw: (drawing: CompositionDrawing) => Promise<string>
  /** Where the step writes the video with its sound. */
  readonly partial: string
}

type CompositionDrawing = Pick<
  RemotionJob,
  'composition' | 'timeoutMs' | 'onTheCard' | 'maxBitsPerSecond'
> & {
  readonly props: FilmSize
  readonly report: ProgressReporter
}

/**
 * What the steps that draw a composition share. `make` writes the video; it is then tested, gets its cover, and
 * is moved into place last, so that an output that is there has all its files beside it.
 */
export async function inRenderStep(
  render: RenderStep,
  make: (work: RenderWork) => Promise<unknown>,
): Promise<void> {
  const { step, context, ffmpeg, drawer, coverSeconds } = render
  const { postFolder, output, signal } = context
  if (signal.aborted) throw stoppedError()
  const folder = join(postFolder, step.id, 'work')
  const partial = join(postFolder, step.id, `${step.id}.partial.mp4`)
  const partialCover = join(postFolder, step.id, `${step.id}.cover.partial.jpg`)

  const partials = [partial, partialCover, `${partial}.louder.mp4`]
  let keepsWork = false

  for (const path of [...partials, folder]) await remove(path)
  try {
    await mkdir(folder, { recursive: true })
    await context.recordSize({ unit: 'frames', count: render.frames })
    const { publicFolder, job } = await renderFolder(drawer.code, folder)

    async function draw({ props, report, ...drawing }: CompositionDrawing) {
      const files = { props: join(folder, 'props.json'), output: join(folder, 'picture.mp4') }
      await writeFile(files.props, JSON.stringify(props))
      const progress = { frames: props.frames, report }
      const programs = { ffmpeg: ffmpeg.ffmpeg, browser: drawer.browser }
      await renderWithRemotion({ ...job, ...drawing, ...files, ...programs, progress, signal })
      return files.output
    }

    await make({ folder, publicFolder, draw, partial })
    await checkVideo(ffmpeg.ffprobe, partial, render.expected, signal)
    if (coverSeconds !== undefined) {
      await takeCover(ffmpeg.ffmpeg, partial, partialCover, coverSeconds, signal)
      const cover = join(dirname(output), DRAWING_COVER)
      await moveOver(partialCover, cover)
      await writeCoverMoment(cover, coverSeconds)
    }
    await moveOver(partial, output)
  } catch (error) {
    keepsWork = error instanceof KeptWorkFailure
    throw error
  } finally {
    await discard(...partials, ...(keepsWork ? [] : [folder]))
  }
}
