import { drawnSheetOf, kineticSheetStep } from '../../runner/ai-steps/kinetic-sheet-step.ts'
import { launchFilmPlanStep } from '../../runner/ai-steps/launch-film-plan-step.ts'
import { uploadedTextStep } from '../../runner/ai-steps/uploaded-text-step.ts'
import { withFolderFiles } from '../../runner/media-steps/fresh/folder-files.ts'
import type { StepRunners } from '../../runner/run/step-type-runner.ts'
import type { RunnerOptions } from './runner-options.ts'

export function aiRunners(options: RunnerOptions): StepRunners {
  const { ai, recipe } = options
  return {
    ai_prompt: withFolderFiles(kineticSheetStep(ai, drawnSheetOf(recipe.steps)), options.ffmpeg),
    launch_film_plan: launchFilmPlanStep({ ai }),
    uploaded_text: uploadedTextStep({ ai, account: options.account, rules: options.pipeline.rules }),
  }
}
