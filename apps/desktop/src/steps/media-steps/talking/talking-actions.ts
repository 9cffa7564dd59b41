import {
  TALKING_CLIP_ACTION,
  TALKING_CUT_ACTION,
  TALKING_ICONS_ACTION,
  TALKING_RENDER_ACTION,
  TALKING_WORDS_ACTION,
} from '@vellora/records/footage/talking/talking.ts'
import type { AddonFolders } from '../../../addons/run/addon-python.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import type { StepExecutor } from '../../../runner/run-types.ts'
import { blenderDrawing } from '../../addon-programs/blender-drawing.ts'
import { talkingCutStep } from '../../ai-steps/talking-cut-step.ts'
import { takeVideoIn } from '../uploaded/uploaded-video-step.ts'
import type { PictureMaker } from './talking-pictures-made.ts'
import { talkingPicturesStep } from './talking-pictures-step.ts'
import { type TalkingRenderDeps, talkingRenderStep } from './talking-render-step.ts'
import { faceAcross, talkingWordsStep } from './talking-words-step.ts'

type TalkingDeps = TalkingRenderDeps & {
  /** Brings the Pipeline's next clip. */
  readonly clips?: (
    signal: AbortSignal,
  ) => Promise<{ readonly clipId: string; readonly name: string; readonly file: string }>
  readonly addons?: AddonFolders | undefined
  readonly made?: PictureMaker
}

/** The built-in steps of a Talking Post, by their `action` setting. */
export function talkingActions(deps: TalkingDeps) {
  const { ffmpeg, addons, made } = deps
  return {
    [TALKING_CLIP_ACTION]: talkingClipStep(deps),
    [TALKING_WORDS_ACTION]: talkingWordsStep(ffmpeg),
    [TALKING_CUT_ACTION]: talkingCutStep({ ffmpeg }),
    [TALKING_ICONS_ACTION]: talkingPicturesStep({ models: blenderDrawing(addons), made }),
    [TALKING_RENDER_ACTION]: talkingRenderStep(deps),
  }
}

function talkingClipStep({ ffmpeg, clips }: TalkingDeps): StepExecutor {
  return async (step, context) => {
    if (!clips) {
      throw new PermanentStepFailure(
        `Step "${step.id}" takes the Pipeline's next clip of you talking, and this computer was not told where the Pipeline's clips are.`,
      )
    }
    const { clipId, name, file } = await clips(context.signal)
    await takeVideoIn(ffmpeg, file, faceAcross(ffmpeg))(step, context)
    await context.recordAssets([{ id: clipId, name }])
  }
}
