import { scriptWrittenAgain } from '@vellora/examples/storybook/script-step.ts'
import { NO_MEMORY } from '@vellora/examples/storybook/story-memory.ts'
import { prepareTextStep } from '@vellora/examples/storybook/storybook-text.ts'
import { withBeatsOfLine } from '@vellora/records/compositions/kinetic/beats-of-line.ts'
import type { ReadResult } from '@vellora/records/core/parsed.ts'
import { readLaunchFilmBrief } from '@vellora/records/launch-film/brief.ts'
import { LAUNCH_FILM_FILES } from '@vellora/records/launch-film/launch-film.ts'
import type { StepAnswer } from '@vellora/records/making/manual/manual-fields.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { answerOf } from '../runner/last-answers.ts'
import { drawnSheetOf } from '../steps/ai-steps/kinetic-sheet-step.ts'
import type { OpenPost } from './open-post.ts'

/**
 * What a step's file holds after a person's edit: what follows from the changed fields is made again with them. Says
 * what is wrong with an edit that a later step would stop at.
 */
export function editedAnswer(
  post: OpenPost,
  step: Step,
  { before, edited }: { readonly before: StepAnswer; readonly edited: StepAnswer },
): ReadResult<unknown> {
  const { steps } = post.lane.recipe
  const { settings, writes } = step
  if (writes === drawnSheetOf(steps)?.path) return withBeatsOfLine(edited)
  if (writes === LAUNCH_FILM_FILES.brief) {
    const known = problemsOf(readLaunchFilmBrief(before))
    const problems = problemsOf(readLaunchFilmBrief(edited)).filter(problem => !known.includes(problem))
    return problems.length > 0 ? { ok: false, problems } : { ok: true, value: edited }
  }
  if (settings.storybook === 'script') return { ok: true, value: scriptWrittenAgain(edited) }
  return { ok: true, value: settings.storybook === 'idea' ? ideaOf(post, step, edited) : edited }
}

function problemsOf(read: ReadResult<unknown>): readonly string[] {
  return read.ok ? [] : read.problems
}

/** An idea's look and voice are those of its lane. */
function ideaOf({ opened }: OpenPost, step: Step, edited: StepAnswer): StepAnswer {
  const { settings, prompt = '' } = step
  const { postId } = opened.post
  const idea = prepareTextStep({ kind: 'idea', prompt, settings, inputs: [], memory: NO_MEMORY, postId })
  return idea.finish(answerOf(step, edited))
}
