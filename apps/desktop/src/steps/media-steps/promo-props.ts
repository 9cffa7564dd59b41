import { drawnTextStyle } from '@vellora/records/compositions/drawn-text-style.ts'
import {
  readPromoBrief,
  readTimedScenePlan,
  type TimedScenePlan,
} from '@vellora/records/compositions/motion-promo/motion-promo-plan.ts'
import {
  buildPromoProps,
  type PromoProps,
  scriptOnVoice,
} from '@vellora/records/compositions/motion-promo/motion-promo-props.ts'
import {
  type MotionPromoRender,
  parseMotionPromoRender,
} from '@vellora/records/compositions/motion-promo/motion-promo-render.ts'
import { fieldsOf, isText, type ReadResult } from '@vellora/records/core/parsed.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import type { TextStyle } from '@vellora/records/text-style/text-style.ts'
import { parseWordTimings } from '@vellora/records/timings/word-timings.ts'
import { tryReadJson } from '../../files/json-file.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import { readMade, settingsOf } from '../../runner/step-io.ts'

export const PROMO_SCRIPT_FILE = 'script/script.json'

export type PromoToDraw = {
  readonly render: MotionPromoRender
  readonly plan: TimedScenePlan
  readonly props: ReadResult<PromoProps>
}

/** Reads what a promo's render step draws from. Unusable settings or inputs are a `PermanentStepFailure`. */
export async function promoPropsOf(
  step: Step,
  postFolder: string,
  textStyle?: TextStyle,
): Promise<PromoToDraw> {
  const render = settingsOf(step, parseMotionPromoRender)
  const { inputs } = render
  const brief = await readMade(postFolder, inputs.brief, 'the brief', readPromoBrief)
  const heard = await readMade(postFolder, inputs.timings, 'the word timings', parseWordTimings)
  const plan = await readMade(postFolder, inputs.plan, 'the scene plan', readTimedScenePlan)
  const { narration } = fieldsOf(await tryReadJson(inPostFolder(postFolder, PROMO_SCRIPT_FILE)))
  const words = isText(narration) ? scriptOnVoice(narration, heard) : heard
  return {
    render,
    plan,
    props: buildPromoProps({ render, brief, plan, words }, drawnTextStyle('promo', textStyle)),
  }
}
