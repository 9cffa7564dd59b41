import { t } from '../core/words.ts'

/** The sentences of a refused edit, for `t`. */
export const LESSONS_FULL_WORDS = 'This Pipeline already has 20 Lessons. Remove one, then try again.'
export const LESSON_ABOUT_THE_CHART =
  'That is about what your Posts are made of, not how they are made, so it belongs in the chart. Lessons are only about how.'
const FULL_AGAIN_WORDS =
  'This Pipeline holds 20 Lessons again, so this one cannot come back. Remove another first.'

const EDIT_PROBLEM_WORDS: ReadonlyMap<string, string> = new Map([
  ['chart', LESSON_ABOUT_THE_CHART],
  ['full', LESSONS_FULL_WORDS],
  ['changed', 'Someone has just reworded this Lesson. Look at it, then save again.'],
  ['same', 'Another Lesson already says that.'],
  ['gone', 'That Lesson is not there any more.'],
])

/** Why the online service refused an edit; `undefined` for a reason that this app does not know. */
export function lessonEditProblemWords(
  problem: string,
  act: 'add' | 'reword' | 'restore',
): string | undefined {
  if (problem === 'full' && act === 'restore') return t(FULL_AGAIN_WORDS)
  const words = EDIT_PROBLEM_WORDS.get(problem)
  return words && t(words)
}
