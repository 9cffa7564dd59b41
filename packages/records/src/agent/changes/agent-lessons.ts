/*
 * Turns the agent's request to add, reword or remove a Lesson into a card for the Member plus the
 * step to carry out, and later reads that card back, tells its outcome and prepares its Undo. A
 * request is first read for its form, then checked against the Lessons the Pipeline has now; a
 * refusal at either point gives the agent a sentence instead of a card. The card holds the words
 * that are shown, the step the ids needed to act, and both are made together so that they agree.
 * Nothing here stores a Lesson: the functions take lists and return values.
 */
import { QUOTED_NOTE, quoted } from '../../core/agent-quoted.ts'
import {
  fieldsOf,
  isOneOf,
  jsonText,
  recordsIn,
  trimmedText,
  typedText,
  unreadable,
} from '../../core/parsed.ts'
import { isRecordId } from '../../core/record-id.ts'
import { by, type Read, textUpTo } from '../../core/shape.ts'
import { LESSON_ABOUT_THE_CHART, lessonEditProblemWords } from '../../lessons/lesson-refusals.ts'
import { aboutWhatItIsMadeOf } from '../../lessons/lesson-subject.ts'
import { LESSON_TEXT_MOST, lessonsSayTheSame, lessonText } from '../../lessons/lesson-text.ts'
import { LESSONS_MOST, type Lesson } from '../../lessons/lessons.ts'
import {
  type ChangeEnd,
  type ChangeInputs,
  type ChangeRefusal,
  cardReaderOf,
  notShown,
  type PreparedCard,
  type ReadAsked,
  type RecordedPhase,
  readShownThing,
  undoableAnswer,
  undoableLine,
} from './agent-change-frame.ts'
import type { CardKind } from './card-kind.ts'
import { type ChangePutBack, readPutBack } from './change-put-back.ts'

const isWords = textUpTo(LESSON_TEXT_MOST)

export const LESSON_EDIT_ACTION = 'edit_lessons'

const LESSON_EDITS = ['add', 'reword', 'remove'] as const
const TAKES =
  'edit_lessons takes pipeline and set: {edit:"add", text} for a new Lesson in the Member\'s words, {edit:"reword", lesson, text} or {edit:"remove", lesson}, with the Lesson\'s id from read_recipe.'

type LessonEdit = (typeof LESSON_EDITS)[number]

/**
 * The words of a Lesson that was added, reworded or removed; `was` has those before a rewording, `wentFor` those of the
 * Lesson of Vellora's that a full list let go for a new one.
 */
export type LessonEditShown =
  | { readonly edit: 'add'; readonly text: string; readonly wentFor?: string }
  | { readonly edit: 'remove'; readonly text: string }
  | { readonly edit: 'reword'; readonly text: string; readonly was: string }

/**
 * Has to stand above `LESSON_CARDS`, which reads this constant while the module loads.
 * `readEditShown` may stand further down because function declarations are hoisted.
 */
export const readLessonChangeShown = cardReaderOf([LESSON_EDIT_ACTION], {
  pipeline: by(readShownThing),
  lesson: by(readEditShown),
})
export type LessonChangeShown = Read<typeof readLessonChangeShown>

export type LessonEditAsked = { readonly action: typeof LESSON_EDIT_ACTION; readonly pipeline: string } & (
  | { readonly edit: 'add'; readonly text: string }
  | { readonly edit: 'reword'; readonly lesson: string; readonly text: string }
  | { readonly edit: 'remove'; readonly lesson: string }
)

/** An added Lesson has its id once it was added; `wentId` is that of the Lesson that went for it. */
export type LessonStep = { readonly pipelineId: string } & (
  | { readonly edit: 'add'; readonly text: string; readonly lessonId?: string; readonly wentId?: string }
  | { readonly edit: 'reword'; readonly lessonId: string; readonly text: string; readonly was: string }
  | { readonly edit: 'remove'; readonly lessonId: string }
)
/**
 * What Undo needs, read from a recorded step. `was` is there for a rewording; the words of a
 * removed Lesson are not in it but in the card's `text`.
 */
export type LessonUndo = {
  readonly pipelineId: string
  readonly edit: LessonEdit
  readonly lessonId: string
  readonly was?: string
  readonly wentId?: string
}

type LessonNow = Pick<Lesson, 'id' | 'text' | 'whose' | 'checked'>

export const LESSON_CARDS: CardKind<LessonChangeShown, LessonEditAsked> = {
  readAsked: readLessonEditAsked,
  readShown: readLessonChangeShown,
  answer: lessonChangeAgentAnswer,
  line: (card, { phase, pageName }, undoneAt) => lessonChangeRecordLine(card, phase, pageName, undoneAt),
  readPutBack: readLessonPutBack,
}

export function readLessonEditAsked(name: string, given: ChangeInputs): ReadAsked<LessonEditAsked> {
  // `undefined` says that the change is another one; an unreadable answer says that it is this
  // one, with inputs that do not fit.
  if (name !== LESSON_EDIT_ACTION) return undefined
  const pipeline = trimmedText(given.pipeline)
  if (!isRecordId(pipeline)) {
    return unreadable("The change edit_lessons takes pipeline: the Pipeline's id, from read_pipelines.")
  }
  const { edit, ...set } = fieldsOf(given.set)
  const text = lessonText(typedText(set.text))
  const lesson = trimmedText(set.lesson)
  const common = { action: LESSON_EDIT_ACTION, pipeline } as const
  // A new Lesson has no id yet, so this comes before the id is checked. An `add` with empty text
  // falls through and ends as unreadable, even if a `lesson` came with it.
  if (edit === 'add' && text !== '') return { ok: true, value: { ...common, edit, text } }
  if (!isRecordId(lesson)) return unreadable(TAKES)
  if (edit === 'reword' && text !== '') return { ok: true, value: { ...common, edit, lesson, text } }
  return edit === 'remove' ? { ok: true, value: { ...common, edit, lesson } } : unreadable(TAKES)
}

export function prepareLessonEdit(
  asked: LessonEditAsked,
  lessons: readonly LessonNow[],
  pipelineName: string,
  pageId: string,
): PreparedCard<LessonChangeShown, { readonly step: LessonStep }> {
  const { action, pipeline: pipelineId } = asked
  // Comes before the look-up, so words about the Recipe get the pointer to
  // `change_recipe_in_words` even if the Lesson to reword is gone. A removal has no new words to
  // judge.
  if (asked.edit !== 'remove' && aboutWhatItIsMadeOf(asked.text)) return aboutTheChart(pipelineName)
  const card = { action, pageId, pipeline: { id: pipelineId, name: pipelineName } }
  if (asked.edit === 'add') {
    const { edit, text } = asked
    const problem = addProblem(text, lessons)
    return problem
      ? refusedFor(problem)
      : { ok: true, card: { ...card, lesson: { edit, text } }, step: { pipelineId, edit, text } }
  }
  const lesson = lessons.find(({ id }) => id === asked.lesson)
  if (!lesson) {
    return notShown(
      `That Lesson is not on ${quoted(pipelineName)} any more: read_recipe gives its Lessons and their ids.`,
    )
  }
  // The old words come from the list and not from the request: they are what the card shows as
  // removed or replaced, and what Undo of a rewording puts back.
  const { id: lessonId, text: was } = lesson
  if (asked.edit === 'remove') {
    const { edit } = asked
    return { ok: true, card: { ...card, lesson: { edit, text: was } }, step: { pipelineId, edit, lessonId } }
  }
  const { edit, text } = asked
  // Compares the exact text, so going from `Speak slowly` to `Speak slowly!` is still a change.
  if (text === was) {
    return notShown('That Lesson says that already: there is nothing to change.', 'shown')
  }
  // The Lesson itself is left out, or a rewording that alters just case or punctuation would count
  // as its own duplicate.
  if (lessons.some(other => other !== lesson && lessonsSayTheSame(other.text, text))) {
    return refusedFor('same')
  }
  return {
    ok: true,
    card: { ...card, lesson: { edit, text, was } },
    step: { pipelineId, edit, lessonId, text, was },
  }
}

/** The Lesson of Vellora's that a full list let go for the one that was added. */
export function lessonThatWent<L extends LessonNow>(
  before: readonly L[],
  after: readonly LessonNow[],
): L | undefined {
  // In a list below the limit nothing had to make room, so a Lesson of Vellora's that is missing
  // from it went for some other reason.
  if (after.length < LESSONS_MOST) return undefined
  return before.find(({ id, whose }) => whose === 'vellora' && !after.some(lesson => lesson.id === id))
}

/** Whether a Lesson still says what the card made it say, so that Undo takes nobody's newer words. */
export function lessonStillAsLeft(
  { lesson }: LessonChangeShown,
  { lessonId }: Pick<LessonUndo, 'lessonId'>,
  now: readonly Pick<Lesson, 'id' | 'text'>[],
): boolean {
  // After a removal there are no words left that could have changed, so Undo may go on. After an
  // add or a rewording the id must still be there with exactly the card's text; an empty list
  // gives `false`.
  return lesson.edit === 'remove' || now.some(({ id, text }) => id === lessonId && text === lesson.text)
}

/** A Pipeline's Lessons as the agent reads them, with the ids that the edits take. */
export function recipeLessonsLines(lessons: unknown): string {
  // A list that cannot be read is told apart from an empty one, or the agent would take a failed
  // reading for a Pipeline without Lessons.
  if (!Array.isArray(lessons)) {
    return "Vellora could not read this Pipeline's Lessons just now, so they are not in this answer: read_recipe again before you reword or remove one."
  }
  const lines = recordsIn(lessons).flatMap(({ id, text, whose, checked }) => {
    // An entry without a valid id is left out, since no edit could name it. If all of them drop
    // out, the answer is the same as for an empty list.
    if (!isRecordId(id) || typeof text !== 'string') return []
    const owner = whose === 'member' ? "the Member's own" : 'kept by Vellora'
    return `- id ${jsonText(id)}: ${quoted(text)} (${owner}${checked === true ? ', checked on every Post' : ''})`
  })
  if (lines.length === 0) return 'This Pipeline has no Lessons yet.'
  return ["This Pipeline's Lessons, oldest first (for edit_lessons, set.lesson is the id):", ...lines].join(
    '\n',
  )
}

/** A Lesson that was added to one saying the same leaves no step to put back. */
export function readLessonPutBack(
  value: unknown,
  card: LessonChangeShown,
  stepsDone: number,
): ChangePutBack<LessonUndo> | undefined {
  const { pipeline, lesson } = card
  // A card makes one step at most, so the count is capped at 1 even if `stepsDone` is higher.
  return readPutBack(value, card, Math.min(stepsDone, 1), step => {
    const { pipelineId, edit, lessonId, was, wentId } = fieldsOf(step)
    // The step must belong to this card: same Pipeline and same kind of edit. An add that was
    // recorded without its `lessonId` is refused here, because Undo would not know what to take
    // away.
    if (pipelineId !== pipeline.id || edit !== lesson.edit || !isRecordId(lessonId)) return undefined
    const back = {
      pipelineId: pipeline.id,
      edit: lesson.edit,
      lessonId,
      ...(isRecordId(wentId) && { wentId }),
    }
    if (lesson.edit !== 'reword') return back
    // A rewording cannot be undone without its old words, so a missing `was` rejects the step,
    // whereas a bad `wentId` above is merely dropped.
    return isWords(was) ? { ...back, was } : undefined
  })
}

export function lessonChangeAgentAnswer(card: LessonChangeShown, end: Omit<ChangeEnd, 'done'>): string {
  return undoableAnswer(end, {
    did: whatItDoes(card),
    changes: `the Lessons of ${quoted(card.pipeline.name)}`,
    nothing: 'the Lessons were not changed',
    shown: 'the words',
  })
}

/** The card's line in the record of changes, without the time. `undoneAt` is a clock time. */
export function lessonChangeRecordLine(
  card: LessonChangeShown,
  phase: RecordedPhase,
  pageName: string,
  undoneAt?: string,
): string {
  return undoableLine(`${whatItDoes(card)} on the Page ${quoted(pageName)}`, phase, undoneAt)
}

function refusedFor(problem: 'same' | 'full'): ChangeRefusal {
  return notShown(lessonEditProblemWords(problem, 'add') ?? problem)
}

function aboutTheChart(pipelineName: string): ChangeRefusal {
  const agent = `No card was shown: that sentence is about what the Posts of ${quoted(pipelineName)} are made of, so it is no Lesson. Tell the Member in one plain line, as Vellora says it: ${quoted(LESSON_ABOUT_THE_CHART)} Then offer to change the Recipe of that Pipeline in words instead: if the Member wants that, ask change_recipe_in_words with pipeline and set.words (the Member's sentence). Nothing was changed. ${QUOTED_NOTE}`
  return { ok: false, agent }
}

/** Why there is no room for a new Lesson. Those that Vellora keeps take room only when they are checked. */
function addProblem(text: string, lessons: readonly LessonNow[]): 'same' | 'full' | undefined {
  // A duplicate is told before a full list: when both hold the answer is `same`, since making room
  // would not help.
  if (lessons.some(lesson => lessonsSayTheSame(lesson.text, text))) return 'same'
  // 19 of the Member's own with one unchecked of Vellora's count as 19, so a list of 20 rows can
  // still take a new Lesson.
  const counted = lessons.filter(({ whose, checked }) => whose === 'member' || checked)
  return counted.length >= LESSONS_MOST ? 'full' : undefined
}

function readEditShown(value: unknown): LessonEditShown | undefined {
  const { edit, text, was, wentFor } = fieldsOf(value)
  if (!isOneOf(LESSON_EDITS, edit) || !isWords(text)) return undefined
  if (edit === 'reword') return isWords(was) ? { edit, text, was } : undefined
  // `was` belongs to a rewording alone; on an `add` or `remove` it marks the card as malformed, so
  // the card is not read.
  if (was !== undefined) return undefined
  return edit === 'add' && isWords(wentFor) ? { edit, text, wentFor } : { edit, text }
}

/**
 * Begins with a verb and no subject, because the agent's answer and the record line both build
 * their own sentence around it.
 */
function whatItDoes({ pipeline, lesson }: LessonChangeShown): string {
  const name = `the Pipeline ${quoted(pipeline.name)}`
  const text = quoted(lesson.text)
  switch (lesson.edit) {
    case 'add':
      return `added the Lesson ${text} to ${name}`
    case 'reword':
      return `reworded the Lesson ${quoted(lesson.was)} of ${name} to ${text}`
    case 'remove':
      return `removed the Lesson ${text} from ${name}`
  }
}
