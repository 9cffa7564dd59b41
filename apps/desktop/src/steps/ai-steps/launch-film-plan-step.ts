import { isString } from '@vellora/records/core/parsed.ts'
import { sentence, sentences } from '@vellora/records/core/sentence.ts'
import { launchFilmPlanProblems } from '@vellora/records/launch-film/plan-checks.ts'
import { type LaunchFilmTrack, readLaunchFilmTrack } from '@vellora/records/launch-film/sound/heard-track.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { readJsonFile } from '../../runner/read-json-file.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { AnswerRefused } from '../../runner/step-failures.ts'

const PLAN_STEP = 'plan'

/** Holds the AI's plan of a launch film to the heard track and to the film's timing rules. */
export function launchFilmPlanStep({ ai }: { readonly ai: StepExecutor }): StepExecutor {
  return async (step, context) => {
    const mark = step.settings.launch_film
    if (mark === undefined) return ai(step, context)
    if (mark !== PLAN_STEP) {
      throw new PermanentStepFailure(
        sentence('Step "{id}" has launch_film {mark}, which is not "{known}".', {
          id: step.id,
          mark: JSON.stringify(mark),
          known: PLAN_STEP,
        }),
      )
    }
    const track = await trackOf(step, context.postFolder)
    await ai(step, context)
    const problems = launchFilmPlanProblems(await readJsonFile(context.output, 'the plan'), track)
    if (problems.length > 0) {
      throw new AnswerRefused(
        sentence('Step "{id}" planned a film the sound cannot use: {problems}', {
          id: step.id,
          problems: sentences(...problems),
        }),
        problems,
      )
    }
  }
}

async function trackOf({ id, settings, reads }: Step, postFolder: string): Promise<LaunchFilmTrack> {
  const path = settings.track
  if (!isString(path) || !reads.includes(path)) {
    throw new PermanentStepFailure(
      sentence(
        'Step "{id}" needs track in its settings: which of its reads is the track the film is cut to.',
        { id },
      ),
    )
  }
  const track = readLaunchFilmTrack(await readJsonFile(inPostFolder(postFolder, path), 'the track'))
  if (track) return track
  throw new PermanentStepFailure(
    sentence(
      'Step "{id}": the track file ({path}) is not one the Plan can be made from. Make the step that hears the track again.',
      { id, path },
    ),
  )
}
