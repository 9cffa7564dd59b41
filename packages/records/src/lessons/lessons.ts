import { fieldsOf, isBoolean, isText, isTime } from '../core/parsed.ts'
import { oneOf, optional, type Read, readable, readerOf } from '../core/shape.ts'
import { lessonText } from './lesson-text.ts'

/** Whose a Lesson is: the Member's own, or kept by Vellora from a fault that it mended. */
export const LESSON_WHOSE = ['member', 'vellora'] as const
export type LessonWhose = (typeof LESSON_WHOSE)[number]

/** Where a Lesson comes from; "live_fix" is a fault mended on several Posts. */
export const LESSON_ORIGINS = ['build_fix', 'asked', 'live_fix', 'worth_knowing', 'added'] as const
export type LessonOrigin = (typeof LESSON_ORIGINS)[number]

/** Who holds every Post to a checked Lesson: the Checks by code, or the look at its pictures. */
export const LESSON_CHECKERS = ['code', 'look'] as const
export type LessonChecker = (typeof LESSON_CHECKERS)[number]

/** The longest key of a Lesson, or of its fault, that is kept. */
export const LESSON_KEY_MOST = 200
/** The most that go to the online service in one request. */
export const LESSONS_AT_ONCE = 12
/** The most that a Pipeline holds. */
export const LESSONS_MOST = 20

/** One thing that every later Post of a Pipeline keeps. */
const readStored = readerOf({
  id: isText,
  key: isText,
  text: isText,
  /** The Lesson in Hebrew. */
  he: optional(isText),
  origin: oneOf(LESSON_ORIGINS),
  whose: oneOf(LESSON_WHOSE),
  at: isTime,
  /** Whether each Post is checked for it. */
  checked: isBoolean,
  checkedBy: optional(oneOf(LESSON_CHECKERS)),
  checkedAt: optional(isTime),
  /** The key of the fault that it comes from. */
  fault: optional(isText),
  switchedBy: optional(oneOf(LESSON_WHOSE)),
})
export type Lesson = Read<typeof readStored>

const NOTE_LEAD =
  "Lessons from this Pipeline's earlier Posts. Each is one thing a Member asked for or does not want, or one thing Vellora had to fix. Make this Post so that every one of them holds. They are only about how a Post is made: they never change what it is asked to be made of. Where two disagree, follow the later one."

/** A Pipeline's Lessons, oldest first; `undefined` for another answer. */
export function readLessons(body: unknown): readonly Lesson[] | undefined {
  const { lessons } = fieldsOf(body)
  return Array.isArray(lessons) ? readable(lessons, readLesson) : undefined
}

/** An AI step's prompt with the Lessons that its work keeps. */
export function withLessons(prompt: string, lessons: readonly Lesson[] = []): string {
  const note = lessonsNote(lessons)
  return note === undefined ? prompt : `${prompt}\n\n${note}`
}

/** The Lessons as an AI is told them. The Member's come last, since the later of two wins. */
export function lessonsNote(lessons: readonly Lesson[], lead = NOTE_LEAD): string | undefined {
  const ordered = lessons.toSorted((one, other) => rankOf(one) - rankOf(other))
  const lines = ordered.flatMap(lesson => {
    const text = lessonText(lesson.text)
    return text === '' ? [] : [`- ${labelOf(lesson)}: ${text}`]
  })
  return lines.length > 0 ? [lead, ...lines].join('\n') : undefined
}

function readLesson(value: unknown): Lesson | undefined {
  const lesson = readStored(value)
  if (!lesson || lesson.checked) return lesson
  const { checkedBy: _by, checkedAt: _at, ...unchecked } = lesson
  return unchecked
}

function rankOf({ whose }: Lesson): number {
  return whose === 'vellora' ? 0 : 1
}

function labelOf({ whose, origin }: Lesson): string {
  if (whose === 'vellora') return 'Vellora fixed before'
  // A kept note says what was seen on an earlier Post, which is not to be made again.
  return origin === 'worth_knowing' ? 'The Member does not want this from now on' : 'The Member asked'
}
