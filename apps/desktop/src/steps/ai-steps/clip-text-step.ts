import { readVersionWords } from '@vellora/records/checks/words/version-words.ts'
import { fieldsOf, jsonText } from '@vellora/records/core/parsed.ts'
import { sentence, sentences } from '@vellora/records/core/sentence.ts'
import { clipPromptDetails, creditedWords } from '@vellora/records/drawing/clip-words.ts'
import type { Clip } from '@vellora/records/footage/clip/clip.ts'
import { CLIP_TEXT_MARK } from '@vellora/records/footage/clip/clip-recipe.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { readJsonFile } from '../../runner/read-json-file.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { AnswerRefused } from '../../runner/step-failures.ts'
import { writeJson } from '../../runner/step-io.ts'

export type ClipTextDeps = {
  /** The runner of the words for a video. */
  readonly ai: StepExecutor
  readonly clip: Clip | undefined
}

/** Has the AI write a Clip's words, and puts the Creator's Credit under every caption itself. */
export function clipTextStep({ ai, clip }: ClipTextDeps): StepExecutor {
  return async (step, context) => {
    const mark = step.settings.clip
    if (typeof mark !== 'string') return ai(step, context)
    if (mark !== CLIP_TEXT_MARK) {
      throw new PermanentStepFailure(
        sentence('Step "{id}" has clip {mark}, which is not "clip".', { id: step.id, mark: jsonText(mark) }),
      )
    }
    if (!clip) {
      throw new PermanentStepFailure(
        sentence(
          'Step "{id}" writes the words of a Clip, and this Post was not made from one: it has no Creator to credit.',
          { id: step.id },
        ),
      )
    }
    await ai({ ...step, prompt: `${step.prompt ?? ''}\n\n${clipPromptDetails(clip)}`.trim() }, context)
    const answer = await readJsonFile(context.output, "the agent's words")
    const words = readVersionWords(answer)
    if (!words.ok) {
      throw new AnswerRefused(
        sentence('Step "{id}" wrote words the Upload cannot read: {problems}', {
          id: step.id,
          problems: sentences(...words.problems),
        }),
        words.problems,
      )
    }
    const { title, caption, hashtags, description, captions } = creditedWords(words.value, clip.credit)
    await writeJson(context.output, {
      ...fieldsOf(answer),
      ...{ title, caption, hashtags, youtube_description: description },
      ...(captions && { captions }),
    })
  }
}
