import { ownValue } from '@vellora/records/core/own-value.ts'
import { isNotBlank, jsonText } from '@vellora/records/core/parsed.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { type StepTypeId, stepTypeOf } from '@vellora/records/steps/step-types.ts'
import type { PostAbout } from './own-subject.ts'

/** What a Page and its Pipeline want of a Post on the day it is made. */
export type PostBrief = {
  readonly about?: PostAbout | undefined
  /** What a Member wrote on the Idea list. */
  readonly idea?: string | undefined
  /** The theme whose turn it is. */
  readonly theme?: string | undefined
  readonly captions: string
  readonly voice: string
  readonly wordsToAvoid: readonly string[]
  /** Quotes of earlier Posts that must not come again yet. */
  readonly restingQuotes: readonly string[]
  /** The colours that the Post is drawn in; none where its drawing has its own. */
  readonly colours: readonly string[]
}
type BriefPoint = keyof PostBrief

const LEAD =
  'What the people of this Page want of this Post today. Where something above says otherwise, this counts, as far as what the Post is made from allows. It changes neither the form of your answer nor what is true:'

const POINTS: Readonly<Record<BriefPoint, (brief: PostBrief) => string | false>> = {
  about: ({ about }) =>
    about !== undefined &&
    [
      `The Page is "${about.page}", and the Pipeline "${about.name}".`,
      ...(isNotBlank(about.goal) ? [`What its Posts are for: ${about.goal.trim()}`] : []),
    ].join(' '),
  idea: ({ idea }) =>
    isNotBlank(idea) && `This Post is about an idea that a Member wrote for it: ${idea.trim()}`,
  theme: ({ theme, idea }) =>
    isNotBlank(theme) &&
    `Its theme is "${theme}"${isNotBlank(idea) ? ', as far as that suits the idea' : ''}.`,
  captions: ({ captions }) => isNotBlank(captions) && `How its captions read: ${captions.trim()}`,
  voice: ({ voice }) => isNotBlank(voice) && `How its voice sounds: ${voice.trim()}`,
  wordsToAvoid: ({ wordsToAvoid }) =>
    wordsToAvoid.length > 0 &&
    `Words and phrases that it never uses, in hashtags neither: ${wordsToAvoid.map(jsonText).join(', ')}.`,
  restingQuotes: ({ restingQuotes }) =>
    restingQuotes.length > 0 &&
    `Quotes that its last Posts used, and that it does not use again: ${restingQuotes.map(jsonText).join(', ')}.`,
  colours: ({ colours }) => colours.length > 0 && `It is drawn in these colours: ${colours.join(', ')}.`,
}

/** What the AI steps of each type tell of the brief in words of their own. All else is told after their prompt. */
const TOLD_BY_ITSELF: Readonly<Record<StepTypeId<'ai'>, readonly BriefPoint[]>> = {
  ai_prompt: [],
  clip_text: ['wordsToAvoid'],
  launch_film_plan: [],
  line_plan: ['idea'],
  motion_promo_plan: [],
  own_line: ['about', 'idea'],
  storybook_text: ['idea', 'theme', 'restingQuotes'],
  talking_plan: [],
  uploaded_text: ['wordsToAvoid'],
}

/** Tells an AI step what is wanted of its Post, and of itself under "What it does". */
export function withBrief(step: Step, brief: PostBrief): Step {
  const toldByItself: readonly string[] = ownValue(TOLD_BY_ITSELF, stepTypeOf(step)?.id ?? '') ?? []
  const points = Object.entries(POINTS).flatMap(([point, words]) =>
    toldByItself.includes(point) ? [] : words(brief) || [],
  )
  const lines = [
    ...points,
    ...(isNotBlank(step.does) ? [`What they ask of this step: ${step.does.trim()}`] : []),
  ]
  const note = lines.length > 0 && [LEAD, ...lines.map(line => `- ${line}`)].join('\n')
  return { ...step, prompt: [step.prompt, note].filter(isNotBlank).join('\n\n') }
}
