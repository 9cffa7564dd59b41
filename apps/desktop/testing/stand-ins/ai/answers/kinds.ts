/*
 * Decides which scripted answer a question gets. The list is searched from the top and the first
 * kind whose `fits` accepts the question is used, so the order is part of the behaviour. A kind
 * that goes by the fields of a schema ignores extra ones, so one question can fit several kinds,
 * and a narrower kind has to stand above a broader one.
 */
import { PLAIN_CHAT } from '../chat/plain-chat.ts'
import { PLANNING_CHAT } from '../chat/planning-chat.ts'
import type { AnswerKind, Question } from './answer-kind.ts'
import { BUILD_LOOK, CHANGE_ROUTE } from './build.ts'
import { COVER_PICK } from './cover-pick.ts'
import { FRESH_LINES } from './fresh-lines.ts'
import { KINETIC } from './kinetic.ts'
import { LAUNCH_FILM_KINDS } from './launch-film/launch-film.ts'
import { LIBRARY_FILING } from './library-filing.ts'
import { LOOK_AT_A_LIKED_VIDEO, REMARK_ON_A_VIDEO } from './liked-video.ts'
import { LOOK } from './look.ts'
import { LINE_PLAN, OWN_LINE } from './lyric-lines.ts'
import { PROMO_BRIEF, PROMO_SCENES, PROMO_SCRIPT } from './motion-promo.ts'
import { QUOTE_PICTURE } from './quote-picture.ts'
import { ADAPTED_EXAMPLE, FIT_TEST, FRESH_RECIPE, STEP_NEEDS } from './recipe-planning.ts'
import { REDO_ROUTE } from './redo-route.ts'
import { STORY } from './story.ts'
import { STORYBOOK_IDEA, STORYBOOK_LAYOUT, STORYBOOK_SCRIPT, STORYBOOK_SHOTS } from './storybook.ts'
import { SWIPE_PICTURES } from './swipe-pictures.ts'
import { TALKING_PLAN } from './talking-plan.ts'
import { VIDEO_WORDS } from './video-words.ts'

/** The first that fits answers. `FRESH_LINES` fits every step, so it stays last. */
const KINDS: readonly AnswerKind[] = [
  PLANNING_CHAT,
  STORYBOOK_IDEA,
  STORYBOOK_SCRIPT,
  STORYBOOK_SHOTS,
  STORYBOOK_LAYOUT,
  QUOTE_PICTURE,
  STORY,
  SWIPE_PICTURES,
  KINETIC,
  REMARK_ON_A_VIDEO,
  LOOK_AT_A_LIKED_VIDEO,
  LINE_PLAN,
  OWN_LINE,
  PROMO_BRIEF,
  PROMO_SCRIPT,
  PROMO_SCENES,
  ...LAUNCH_FILM_KINDS,
  TALKING_PLAN,
  VIDEO_WORDS,
  LOOK,
  BUILD_LOOK,
  CHANGE_ROUTE,
  COVER_PICK,
  REDO_ROUTE,
  LIBRARY_FILING,
  // Below the questions that are asked with the chat's system prompt too.
  PLAIN_CHAT,
  FIT_TEST,
  ADAPTED_EXAMPLE,
  FRESH_RECIPE,
  STEP_NEEDS,
  FRESH_LINES,
]

/**
 * Reached only by questions without a schema, because `FRESH_LINES` accepts whatever has one.
 */
const UNKNOWN_QUESTION: AnswerKind = {
  name: 'unknown question',
  fits: () => true,
  answer: () => 'I am a stand-in for Claude, and nobody has written me an answer to that.',
}

/**
 * Gives a kind for any question, so callers need no check for a missing one. Adding a kind means
 * placing it in `KINDS` above those that would also accept its questions.
 */
export function kindFor(question: Question): AnswerKind {
  return KINDS.find(kind => kind.fits(question)) ?? UNKNOWN_QUESTION
}
