/*
 * Wires the runner of each AI step type from one set of job options. They share the same `ai`, and
 * some get it wrapped so that prompts carry the paths of the folder's files. No step runs here:
 * the result is a table from which the runner picks by step type.
 */
import type { StepRunners } from '../../runner/step-type-runner.ts'
import { clipTextStep } from '../../steps/ai-steps/clip-text-step.ts'
import { drawnSheetOf, kineticSheetStep } from '../../steps/ai-steps/kinetic-sheet-step.ts'
import { launchFilmPlanStep } from '../../steps/ai-steps/launch-film-plan-step.ts'
import { lyricMotionPlanStep, ownLineStep } from '../../steps/ai-steps/lyric-plan-step.ts'
import { motionPromoStep } from '../../steps/ai-steps/motion-promo-plan-step.ts'
import { storybookTextStep } from '../../steps/ai-steps/storybook-text-step.ts'
import { talkingPlanAi } from '../../steps/ai-steps/talking-plan-step.ts'
import { uploadedTextStep } from '../../steps/ai-steps/uploaded-text-step.ts'
import { withFolderFiles } from '../../steps/media-steps/fresh/folder-files.ts'
import type { RunnerOptions } from './runner-options.ts'

export function aiRunners(options: RunnerOptions): StepRunners<'ai'> {
  const { ai, recipe } = options
  // Claude can't list a folder, so it opens only what it is told the whole path of.
  const toldPaths = withFolderFiles(ai, options.ffmpeg)
  // Kept in a variable because it serves twice: as the runner of `uploaded_text`, and as the `ai`
  // that `clip_text` builds on.
  const videoWords = uploadedTextStep({
    ai: toldPaths,
    account: options.account,
    rules: options.pipeline.rules,
  })
  // The wrapping differs by entry. `ai_prompt` has the file paths added around the finished
  // kinetic sheet step, while `launch_film_plan` and the uploaded text get an `ai` that is already
  // wrapped. Steps given the plain `ai` get no paths from here, so a new step that must open files
  // needs `toldPaths`. `sees` is true for a Claude account alone.
  return {
    ai_prompt: withFolderFiles(kineticSheetStep(ai, drawnSheetOf(recipe.steps)), options.ffmpeg),
    launch_film_plan: launchFilmPlanStep({ ai: toldPaths }),
    line_plan: lyricMotionPlanStep({ ai, rotation: options.lyricRotation, takeIdea: options.takeIdea }),
    own_line: ownLineStep({
      ai,
      rotation: options.lyricRotation,
      sees: options.account === 'claude',
      page: options.pageContext,
      takeIdea: options.takeIdea,
    }),
    motion_promo_plan: motionPromoStep(ai),
    storybook_text: storybookTextStep({
      ai,
      account: options.account,
      rules: options.pipeline.rules,
      ffmpeg: options.ffmpeg,
      stats: options.ideaStats,
      takeIdea: options.takeIdea,
      remember: options.remember,
    }),
    talking_plan: talkingPlanAi({ ai, snap: options.post.snap }),
    uploaded_text: videoWords,
    clip_text: clipTextStep({ ai: videoWords, clip: options.post.clip }),
  }
}
