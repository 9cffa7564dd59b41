import {
  asSentence,
  englishText,
  type Sentence,
  sentence,
  sentences,
  type Wording,
} from '@vellora/records/core/sentence.ts'
import {
  TALKING_CLIP_ACTION,
  TALKING_CUT_ACTION,
  TALKING_FILES,
  TALKING_ICONS_ACTION,
  TALKING_RENDER_ACTION,
  TALKING_WORDS_ACTION,
} from '@vellora/records/footage/talking/talking.ts'
import type { AddonFolders } from '../../../addons/run/addon-python.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { inPostFolder } from '../../../runner/run-step.ts'
import type { StepExecutor } from '../../../runner/run-types.ts'
import { writeJson } from '../../../runner/step-io.ts'
import { blenderDrawing } from '../../addon-programs/blender-drawing.ts'
import { talkingCutStep } from '../../ai-steps/talking-cut-step.ts'
import { UnusableVideo } from '../uploaded/chosen-video.ts'
import { takeVideoIn } from '../uploaded/uploaded-video-step.ts'
import type { PictureMaker } from './talking-pictures-made.ts'
import { talkingPicturesStep } from './talking-pictures-step.ts'
import { type TalkingRenderDeps, talkingRenderStep } from './talking-render-step.ts'
import { faceAcross, talkingWordsStep } from './talking-words-step.ts'

type TalkingClip = { readonly clipId: string; readonly name: string; readonly file: string }

type PassedOver = TalkingClip & { readonly why: Wording }

type TalkingDeps = TalkingRenderDeps & {
  /** Brings the Pipeline's next clip that is none of those passed over. */
  readonly clips?: (signal: AbortSignal, passedOver: readonly string[]) => Promise<TalkingClip>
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
        sentence(
          `Step "{id}" takes the Pipeline's next clip of you talking, and this computer was not told where the Pipeline's clips are.`,
          { id: step.id },
        ),
      )
    }
    const passedOver: PassedOver[] = []
    while (true) {
      const clip = await nextClip(clips, passedOver, context.signal)
      const { clipId, name, file } = clip
      try {
        await takeVideoIn(ffmpeg, { name, source: file }, context, faceAcross(ffmpeg))
      } catch (error) {
        if (!(error instanceof UnusableVideo)) throw error
        passedOver.push({ ...clip, why: error.wording })
        continue
      }
      if (passedOver.length > 0) {
        const why = sentences(...passedOver.map(unusable))
        await context.recordNote(englishText(why))
        await writeJson(inPostFolder(context.postFolder, TALKING_FILES.passedOver), why)
      }
      await context.recordAssets([{ id: clipId, name }])
      return
    }
  }
}

/** Says with the failure which clips were passed over. */
async function nextClip(
  clips: NonNullable<TalkingDeps['clips']>,
  passedOver: readonly PassedOver[],
  signal: AbortSignal,
): Promise<TalkingClip> {
  try {
    return await clips(
      signal,
      passedOver.map(({ clipId }) => clipId),
    )
  } catch (error) {
    if (passedOver.length === 0 || !(error instanceof PermanentStepFailure)) throw error
    throw new PermanentStepFailure(sentences(...passedOver.map(unusable), error.wording), { cause: error })
  }
}

function unusable({ name, why }: PassedOver): Sentence {
  return sentence('The clip {file} could not be used. {why}', { file: name, why: asSentence(why) })
}
