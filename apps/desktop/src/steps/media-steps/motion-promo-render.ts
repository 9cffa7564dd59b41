/*
 * Renders a promo in two stages: the scenes and captions are drawn to a silent picture, then voice
 * and optional music are mixed onto it. The props are worked out from the step first, and a promo
 * that cannot be drawn stops there. The shared render step lends the drawing function, a work
 * folder and the partial file that the mix has to fill.
 */
import { promoCoverSeconds } from '@vellora/records/compositions/motion-promo/motion-promo-props.ts'
import { findFfmpeg } from '../../programs/find-ffmpeg.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { usable } from '../../runner/step-io.ts'
import { inParts } from '../../runner/step-progress.ts'
import { inRenderStep } from '../drawing/render-step.ts'
import { drawingWith } from '../drawing/video-code.ts'
import { motionPromoVideoFromEnvironment } from '../drawing/video-code-sources.ts'
import type { KineticRenderOptions } from './kinetic-render.ts'
import { promoPropsOf } from './promo-props.ts'
import { mixSound, type SoundMixJob } from './sound-mix.ts'

/**
 * Limits the drawing alone; it is not passed to the sound mix.
 */
const PROMO_RENDER_TIMEOUT_MS = 30 * 60_000

type PromoRenderOptions = KineticRenderOptions & Pick<SoundMixJob, 'evenMusic'>

/** The step that draws a promo's scenes and captions, and lays its voice over its music. */
export function motionPromoRender(options: PromoRenderOptions = {}): StepExecutor {
  return async (step, context) => {
    const { postFolder, signal } = context
    const { render, plan, props: built } = await promoPropsOf(step, postFolder, options.textStyle)
    const { inputs, width, height, loudness, maxTruePeak } = render
    // Unwrapped before FFmpeg is looked up, so unusable props are reported first.
    const props = usable(built, 'The promo cannot be drawn:')
    const ffmpeg = options.ffmpeg ?? findFfmpeg()
    // Drawing fills the first 85% of the step's progress and mixing the rest, so half of the
    // drawing shows as about 42%.
    const [drawing, mixing] = inParts(context.reportProgress, [0.85, 0.15])
    const promo = {
      step,
      context,
      ffmpeg,
      drawer: drawingWith('motion-promo', options, motionPromoVideoFromEnvironment),
      frames: props.frames,
      expected: { width, height, shortSound: 'the voice and the music are shorter than the promo' },
      coverSeconds: promoCoverSeconds(plan),
    }
    // `draw` is awaited while the mix's settings are put together, so mixing starts only with a
    // finished picture. The sound's length comes from the frames: 900 frames at 30 a second make
    // 30 s.
    await inRenderStep(promo, async ({ draw, folder, partial }) =>
      mixSound({
        ffmpeg,
        picture: await draw({
          composition: 'Promo',
          props,
          timeoutMs: PROMO_RENDER_TIMEOUT_MS,
          onTheCard: false,
          report: drawing,
        }),
        voice: inPostFolder(postFolder, inputs.voice),
        music: inputs.music && inPostFolder(postFolder, inputs.music),
        evenMusic: options.evenMusic,
        seconds: props.frames / props.fps,
        loudness,
        maxTruePeak,
        work: folder,
        output: partial,
        progress: mixing,
        signal,
      }),
    )
  }
}
