import { counted } from '../core/counted.ts'
import { t } from '../core/words.ts'
import { LAUNCH_FILM_ASKS, LAUNCH_FILM_QUESTIONS_MAX, wantsLaunchFilm } from '../launch-film/film-requests.ts'
import { LAUNCH_FILM } from '../launch-film/launch-film.ts'
import type { PlanQuestion } from './agent-plan.ts'
import type { PlanningFacts } from './planning-facts.ts'
import { type FormatMessage, planningFormat } from './planning-format.ts'
import { KEPT_ROUNDS_MAX } from './planning-limits.ts'

/** A chat that plans a launch film. */
export type LaunchFilmChat = {
  readonly questionsAsked: number
  /** Whether the film was proposed. */
  readonly isPlanned?: boolean
}

/** The name of the card when the agent's own promises another length. */
export const LAUNCH_FILM_CARD_NAME = 'Product launch film'

const SECONDS = { min: LAUNCH_FILM.minSeconds, max: LAUNCH_FILM.maxSeconds }
const FILM_LENGTH = `${SECONDS.min} to ${SECONDS.max} seconds`
const FILM_GOAL = `A launch film of ${FILM_LENGTH} that shows the product doing each of its features on its own real screens, for YouTube and X.`

/** A length with its unit: "30 s", "1,5 min", "60-100 seconds". */
const LENGTH_IN_WORDS =
  /(?<!\d|\d[.,])(\d+(?:[.,]\d+)?)(?:\s*(?:-|–|—|to)\s*(\d+(?:[.,]\d+)?))?\s*(seconds?|secs?|minutes?|mins?|s|שניות|שנייה|שניה|דקות|דקה)(?![\p{L}\p{N}])/giu
const MINUTES = /^(?:min|דק)/i

const REFUSAL = /\b(?:can['’]?t|cannot|can not|unable to|not able to)\b|אי אפשר|לא יכול/i

/** What the Recipe's Screens step asks for, after the card is accepted. */
const FOR_THE_SCREENS_STEP =
  /\b(?:web\s*address|website|url|sign[\s-]*in|log[\s-]*in|passwords?|tokens?|credentials?|api\s*key)\b/i

/** How far a chat is that plans a launch film. */
export function launchFilmChat(messages: readonly FormatMessage[]): LaunchFilmChat | undefined {
  const stage = planningFormat(messages)
  const isFilm = stage.stage === 'chosen' && stage.format === 'film'
  if (!isFilm || !messages.some(({ role, text }) => role === 'person' && wantsLaunchFilm(text))) {
    return undefined
  }
  const plans = messages.flatMap(({ role, problem, plan }) =>
    role === 'agent' && !problem && plan ? [plan] : [],
  )
  return {
    questionsAsked: plans.flatMap(({ round }) => round?.questions ?? []).length,
    isPlanned: plans.some(({ proposals }) => proposals !== undefined),
  }
}

export function launchFilmQuestionsLeft({ questionsAsked }: LaunchFilmChat, rounds: number): number {
  return rounds >= KEPT_ROUNDS_MAX ? 0 : Math.max(0, LAUNCH_FILM_QUESTIONS_MAX - questionsAsked)
}

/** Whether the agent's words may be shown: they refuse nothing and promise no other length. */
export function launchFilmWordsFit(text: string): boolean {
  return text.trim() !== '' && !REFUSAL.test(text) && !statesOtherLength(text)
}

/** Whether a question of the agent's may be asked. */
export function launchFilmQuestionFits({ ask, suggestions }: PlanQuestion): boolean {
  const words = [ask, ...suggestions].join(' ')
  return !FOR_THE_SCREENS_STEP.test(words) && !statesOtherLength(words)
}

/** What is said over a round or a card in place of words that don't fit. */
export function launchFilmLead(stage: 'round' | 'proposal'): string {
  return stage === 'round'
    ? t(
        "A launch film is {min} to {max} s, made from your product's own screens, for YouTube and X. A few quick questions first.",
        SECONDS,
      )
    : t(
        "Here is a Film Pipeline from the Product launch film Example: {min} to {max} s, for YouTube and X. Once you accept it, give the product's web address in the Recipe's Screens step, or put screenshots in the Library.",
        SECONDS,
      )
}

/** Vellora's own questions. The look isn't asked when the Page has a Brand to go by. */
export function launchFilmRound(
  { folders }: Pick<PlanningFacts, 'folders'>,
  most: number,
): readonly PlanQuestion[] {
  const hasBrand = folders.some(({ name, assets }) => /brand/i.test(name) && assets > 0)
  return LAUNCH_FILM_ASKS.filter(key => key !== 'brand' || !hasBrand)
    .slice(0, most)
    .map(key => QUESTIONS[key]())
}

type CardWords = { readonly name: string; readonly goal: string; readonly post?: string }

/** A card's words without any other length. Where its sentence has one, the goal is shown in its place. */
export function launchFilmCardWords({ name, goal, post }: CardWords): CardWords {
  const kept = goal
    .split(/(?<=[.!?])\s+/)
    .filter(sentence => !statesOtherLength(sentence))
    .join(' ')
    .trim()
  return {
    name: statesOtherLength(name) ? LAUNCH_FILM_CARD_NAME : name,
    goal: kept || FILM_GOAL,
    post: post && statesOtherLength(post) ? undefined : post,
  }
}

/** Tells the planning agent how a launch film is planned. */
export function launchFilmLine(chat: LaunchFilmChat, rounds: number): string {
  const left = launchFilmQuestionsLeft(chat, rounds)
  const { questionsAsked, isPlanned } = chat
  const propose = 'one proposal now, of exactly one Pipeline, with "example":"launch_film"'
  return [
    `The Member asked for a launch film, so the Format is Film and the Example is launch_film (the Product launch film): a film of ${FILM_LENGTH}, ${LAUNCH_FILM.width}×${LAUNCH_FILM.height}, made from the product's own screens, for YouTube and X.`,
    left > 0
      ? `Answer with one of two things and nothing else: a round of at most ${counted(left, 'question')} about what you cannot see in the facts and the Member's words (the product and what it does, its features, its look), or ${propose}.`
      : `Answer with one thing and nothing else: ${propose}.`,
    `Questions asked so far in this chat: ${questionsAsked} of ${LAUNCH_FILM_QUESTIONS_MAX}.${questionsAsked > 0 ? ' The Member has answered: propose now.' : ''}`,
    `Never offer ideas or directions (no choices block: there is one Example, and Vellora fixes its length), never write another length than ${FILM_LENGTH}, never open with what you cannot do (accepting the card makes the Pipeline, and its Recipe makes the film; what it cannot have of the Member's wishes stands in "unmet"), and never ask for the product's web address or a sign-in: the Recipe's Screens step asks for them after the card is accepted, and a desktop app's screens are screenshots in the Library.`,
    `Only a message that is not about what the film is to be gets another answer: when the Member wants another Format, or speaks of a launch film without asking for one, ask the Format as said above${isPlanned ? ', and when they only ask or tell you something, answer in one or two short lines with no block' : ''}.`,
  ].join(' ')
}

const QUESTIONS: Readonly<Record<(typeof LAUNCH_FILM_ASKS)[number], () => PlanQuestion>> = {
  product: () => ({
    ask: t('What kind of product is it?'),
    suggestions: [t('A web app'), t('A desktop app'), t('A phone app')],
  }),
  features: () => ({
    ask: t('Which features should the film show?'),
    suggestions: [t('Its three main features'), t('One feature, in depth')],
  }),
  brand: () => ({
    ask: t('How should it look?'),
    suggestions: [t('Calm and light'), t('Bold and dark'), t("Match my Page's look")],
  }),
}

function statesOtherLength(text: string): boolean {
  return statedSeconds(text).some(seconds => seconds < SECONDS.min || seconds > SECONDS.max)
}

/** Every length that a text states. */
function statedSeconds(text: string): readonly number[] {
  return [...text.matchAll(LENGTH_IN_WORDS)].flatMap(([, from, to, unit = '']) =>
    [from, to].flatMap(number =>
      number === undefined ? [] : [Number(number.replace(',', '.')) * (MINUTES.test(unit) ? 60 : 1)],
    ),
  )
}
