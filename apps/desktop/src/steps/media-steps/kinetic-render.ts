import { drawnTextStyle } from '@vellora/records/compositions/drawn-text-style.ts'
import { mendedSheet } from '@vellora/records/compositions/kinetic/beats-of-line.ts'
import {
  buildKineticProps,
  kineticCoverSeconds,
} from '@vellora/records/compositions/kinetic/kinetic-props.ts'
import { readKineticSheet } from '@vellora/records/compositions/kinetic/kinetic-sheet.ts'
import { parseKineticRender } from '@vellora/records/compositions/kinetic/kinetic-steps.ts'
import type { TextStyle } from '@vellora/records/text-style/text-style.ts'
import { readBeatGrid } from '@vellora/records/timings/beat-grid.ts'
import { type FfmpegPrograms, findFfmpeg } from '../../programs/find-ffmpeg.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { readMade, settingsOf, usable } from '../../runner/step-io.ts'
import { inParts } from '../../runner/step-progress.ts'
import { inRenderStep } from '../drawing/render-step.ts'
import { type Drawer, drawingWith } from '../drawing/video-code.ts'
import { motionPromoVideoFromEnvironment } from '../drawing/video-code-sources.ts'
import { mixMusicOnly } from './sound-mix.ts'

export type KineticRenderOptions = Partial<Drawer> & {
  readonly textStyle?: TextStyle
  readonly ffmpeg?: FfmpegPrograms
}

const KINETIC_RENDER_TIMEOUT_MS = 20 * 60_000

/** The step that draws a beat sheet's words on the beat of its music. */
export function kineticRender(options: KineticRenderOptions = {}): StepExecutor {
  return async (step, context) => {
    const { postFolder, signal } = context
    const render = settingsOf(step, parseKineticRender)
    const { inputs, width, height, loudness, maxTruePeak } = render
    // The AI's own sheets are in order. The line of another one was changed by hand, and its beats were not.
    const sheet = await readMade(postFolder, inputs.sheet, 'the beat sheet', value =>
      readKineticSheet(mendedSheet(value), Object.keys(render.palettes)),
    )
    const grid = await readMade(postFolder, inputs.beats, "the music's beat", readBeatGrid)
    const props = usable(
      buildKineticProps(render, sheet, grid, drawnTextStyle('kinetic', options.textStyle)),
      'The Kinetic Reel cannot be drawn:',
    )

    const ffmpeg = options.ffmpeg ?? findFfmpeg()
    const [drawing, mixing] = inParts(context.reportProgress, [0.9, 0.1])
    const reel = {
      step,
      context,
      ffmpeg,
      drawer: drawingWith('motion-promo', options, motionPromoVideoFromEnvironment),
      frames: props.frames,
      expected: { width, height, shortSound: 'the music is shorter than the Reel' },
      coverSeconds: kineticCoverSeconds(props),
    }
    await inRenderStep(reel, async ({ draw, partial }) =>
      mixMusicOnly({
        ffmpeg,
        picture: await draw({
          composition: 'Kinetic',
          props,
          timeoutMs: KINETIC_RENDER_TIMEOUT_MS,
          report: drawing,
        }),
        music: inPostFolder(postFolder, inputs.music),
        seconds: props.frames / props.fps,
        loudness,
        maxTruePeak,
        output: partial,
        progress: mixing,
        signal,
      }),
    )
  }
}
