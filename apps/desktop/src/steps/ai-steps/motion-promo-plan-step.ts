import {
  numberedWords,
  timedScenePlanFile,
  timeScenePlan,
} from '@vellora/records/compositions/motion-promo/motion-promo-plan.ts'
import { scenePlanFitProblems } from '@vellora/records/compositions/motion-promo/motion-promo-sizes.ts'
import { isOneOf, isPositive, jsonText } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence, sentences } from '@vellora/records/core/sentence.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { parseWordTimings } from '@vellora/records/timings/word-timings.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { readJsonFile } from '../../runner/read-json-file.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { AnswerRefused } from '../../runner/step-failures.ts'
import { usable, writeJson } from '../../runner/step-io.ts'

const SCENE_PLAN_STEP = 'scene_plan'
const WORDS_PLACE = '{words}'

/** The AI step that plans a promo's scenes on the narrator's words, and times them. */
export function motionPromoStep(ai: StepExecutor): StepExecutor {
  return async (step, context) => {
    const { timings, textWidth, promptParts } = scenePlanSettings(step)
    const heard = await readJsonFile(inPostFolder(context.postFolder, timings), 'the word timings')
    const words = usable(
      parseWordTimings(heard),
      sentence('Step "{id}": the word timings cannot be used:', { id: step.id }),
    )
    await ai({ ...step, prompt: promptParts.join(numberedWords(words)) }, context)

    const refused = (what: string, problems: readonly string[]) =>
      new AnswerRefused(
        sentence('Step "{id}" planned {what}: {problems}', {
          id: step.id,
          what: asSentence(what),
          problems: sentences(...problems),
        }),
        problems,
      )
    const plan = timeScenePlan(await readJsonFile(context.output, 'the scene plan'), words)
    if (!plan.ok) throw refused('scenes the video cannot use', plan.problems)
    const tooWide = scenePlanFitProblems(plan.value.scenes, textWidth)
    if (tooWide.length > 0) throw refused('text the video cannot set', tooWide)
    await writeJson(context.output, timedScenePlanFile(plan.value))
  }
}

function scenePlanSettings({ id, settings, reads, prompt = '' }: Step) {
  const { motion_promo: mark, words: timings, text_width: textWidth } = settings
  const promptParts = prompt.split(WORDS_PLACE)
  const wrong = (what: string) =>
    new PermanentStepFailure(sentence('Step "{id}" {problem}', { id, problem: asSentence(what) }))
  if (mark !== SCENE_PLAN_STEP)
    throw wrong(`has motion_promo ${jsonText(mark)}, which is not ${SCENE_PLAN_STEP}.`)
  if (!isOneOf(reads, timings))
    throw wrong('needs words in its settings: which of its reads is the word timings.')
  if (!isPositive(textWidth)) {
    throw wrong(
      "needs text_width in its settings: the width in pixels the Render sets its text across (the safe area's width).",
    )
  }
  if (promptParts.length !== 2)
    throw wrong(`needs ${WORDS_PLACE} once in its prompt, the place where the narration goes.`)
  return { timings, textWidth, promptParts }
}
