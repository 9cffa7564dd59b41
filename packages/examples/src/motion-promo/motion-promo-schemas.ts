import {
  SCENE_ANIMATIONS,
  SCENE_COUNT,
  SCENE_ICONS,
  SCENE_KINDS,
  TEXT_LIMITS,
} from '@vellora/records/compositions/motion-promo/motion-promo-plan.ts'
import { choiceField, closedObject, listField, textField } from '@vellora/records/recipes/answer-fields.ts'
import { withAgentCaptions } from '../asked-captions.ts'
import { PROMO_CHOICES } from './motion-promo-tables.ts'

/** The most characters of a promo's texts, which the prompts ask for too. */
export const PROMO_TEXT_MOST = {
  product: 40,
  tagline: 80,
  audience: 160,
  benefit: 80,
  callToAction: 40,
  title: 60,
  caption: 150,
}

export const PROMO_BRIEF_SCHEMA = closedObject({
  product: textField(1, PROMO_TEXT_MOST.product),
  tagline: textField(1, PROMO_TEXT_MOST.tagline),
  audience: textField(1, PROMO_TEXT_MOST.audience),
  benefits: listField(textField(1, PROMO_TEXT_MOST.benefit), 3, 4),
  call_to_action: textField(1, PROMO_TEXT_MOST.callToAction),
  mood: choiceField(PROMO_CHOICES.moods),
  lane: choiceField(PROMO_CHOICES.lanes),
  palette: choiceField(PROMO_CHOICES.palettes),
})

export const PROMO_SCRIPT_SCHEMA = withAgentCaptions(
  closedObject(
    {
      narration: textField(100, 900),
      title: textField(1, PROMO_TEXT_MOST.title),
      caption: textField(1, PROMO_TEXT_MOST.caption),
      hashtags: listField(textField(1, 30), 0, 5),
      youtube_description: textField(1, 5000),
    },
    ['youtube_description'],
  ),
)

const SCENE = closedObject(
  {
    kind: choiceField(SCENE_KINDS),
    animation: choiceField(SCENE_ANIMATIONS),
    start_word: { type: 'integer', minimum: 0 },
    headline: textField(1, TEXT_LIMITS.headline),
    detail: textField(1, TEXT_LIMITS.detail),
    icon: choiceField(SCENE_ICONS),
  },
  ['detail', 'icon'],
)

export const PROMO_SCENE_PLAN_SCHEMA = closedObject({
  scenes: listField(SCENE, SCENE_COUNT.min, SCENE_COUNT.max),
})
