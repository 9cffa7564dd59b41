import { join, relative } from 'node:path'
import { fieldsOf, isNotBlank, recordsIn, typedText } from '@vellora/records/core/parsed.ts'
import { sentence, sentences } from '@vellora/records/core/sentence.ts'
import { applyPageEdits, launchFilmFixSchema } from '@vellora/records/launch-film/page-edits.ts'
import { launchFilmFixPrompt } from '@vellora/records/launch-film/self-check/fix-prompt.ts'
import {
  type LaunchFilmReview,
  launchFilmReviewPrompt,
  launchFilmReviewSchema,
  readLaunchFilmReview,
} from '@vellora/records/launch-film/self-check/review.ts'
import type { RoundFix } from '@vellora/records/launch-film/self-check/self-check-rounds.ts'
import type { StepSchema } from '@vellora/records/recipes/answer-schema.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { WordedError } from '../../base/worded-error.ts'
import { showStepStatus } from '../../programs/step-status.ts'
import type { StepContext, StepExecutor } from '../../runner/run-types.ts'
import { writeJson } from '../../runner/step-io.ts'
import { askInStep } from './ask-in-step.ts'
import type { FilmInputs, WrittenPage } from './film-inputs.ts'
import type { FilmLook } from './film-look.ts'

export type SelfCheckAi = ReturnType<typeof selfCheckAi>

type SelfCheckAiDeps = {
  readonly ai: StepExecutor
  readonly step: Step
  readonly context: StepContext
  readonly inputs: FilmInputs
  /** Where its answers, and the pages that it is to fix, are written. */
  readonly building: string
}

/** The AI's two parts in a self-check: its review of a look, and its fix of a page. */
export function selfCheckAi({ ai, step, context, inputs, building }: SelfCheckAiDeps) {
  const runtime = inputs.page.film !== undefined
  const screens = { source: inputs.screens.source, files: [...inputs.files.keys()] }

  function ask(
    part: 'review' | 'fix',
    prompt: string,
    schema: StepSchema,
    answer: string,
    given: readonly string[],
  ) {
    return askInStep(ai, step, context, {
      prompt,
      settings: { schema, hyperframesPage: true, launchFilm: true, self_check: part },
      writes: step.writes,
      inputs: given,
      file: join(building, answer),
      what: part === 'review' ? "the AI's review" : "the AI's fix",
    })
  }

  /** Paths are relative to the Post's folder, so that they are right in a copy of it too. */
  async function handOver(round: number, page: WrittenPage) {
    const file = join(building, `page-${round}.json`)
    await writeJson(file, page)
    return { file, path: inPost(file) }
  }

  function inPost(file: string): string {
    return relative(context.postFolder, file)
  }

  async function review(
    round: number,
    page: WrittenPage,
    look: FilmLook,
    looked: boolean,
  ): Promise<LaunchFilmReview> {
    showStepStatus("The AI is looking at the film's frames.")
    const { file, path } = await handOver(round, page)
    const sheets = look.sheets.map(inPost)
    const frames = look.frames.map(({ file, label }) => ({ file: inPost(file), label }))
    const asked = launchFilmReviewPrompt({ ...look, sheets, frames, looked, screens, runtime })
    const prompt = `${asked}\n\nThe page is in ${path}.`
    const answer = await ask('review', prompt, launchFilmReviewSchema(), `review-${round}.json`, [file])
    const read = readLaunchFilmReview(answer, screens.source === 'uploaded')
    if (read.ok) return read.value
    throw new WordedError(
      sentence("The AI's look at the film's page cannot be used: {problems}", {
        problems: sentences(...read.problems),
      }),
    )
  }

  async function fix(round: number, page: WrittenPage, fixes: readonly RoundFix[]): Promise<WrittenPage> {
    showStepStatus("Fixing the film's page.")
    const { file, path: pageFile } = await handOver(round, page)
    const prompt = launchFilmFixPrompt({ pageFile, fixes, runtime, screens })
    const answer = fieldsOf(
      await ask('fix', prompt, launchFilmFixSchema(runtime), `fixed-${round}.json`, [file]),
    )
    if (!Array.isArray(answer.edits)) throw new Error("The AI's fix of the film's page has no edits in it.")
    const film = (runtime ? answer.film : undefined) ?? page.film
    if (isNotBlank(answer.html)) return { html: answer.html, film }

    const edits = recordsIn(answer.edits).map(({ find, replace }) => ({
      find: typedText(find),
      replace: typedText(replace),
    }))
    const { html, missed } = applyPageEdits(page.html, edits)
    if (missed.length > 0) {
      await context.recordNote(
        `The fix's edits not made, because their text is not in the page exactly once: ${missed.length}.`,
      )
    }
    return { html, film }
  }

  return { review, fix }
}
