import { randomUUID } from 'node:crypto'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { LOOK_LESSONS_MOST } from '@vellora/records/lessons/checked-lessons.ts'
import { faultParts } from '@vellora/records/lessons/fault-key.ts'
import type { LessonDraft } from '@vellora/records/lessons/lesson-drafts.ts'
import { lessonsSayTheSame } from '@vellora/records/lessons/lesson-text.ts'
import {
  LESSONS_MOST,
  type Lesson,
  type LessonChecker,
  type LessonWhose,
} from '@vellora/records/lessons/lessons.ts'
import { json, type RowOf, type Store, table } from '../base/database.ts'
import type { Service } from '../base/service-context.ts'

/** How long a removed Lesson can come back. */
const KEPT_REMOVED_MS = 30 * DAY_MS

/** One that went only to make room is not one that somebody didn't want. */
type StoredLesson = Omit<Lesson, 'id'> & { readonly madeRoom?: true | undefined }

export const lessons = table('lessons', {
  id: 'text',
  pipelineId: 'text',
  place: 'number',
  lesson: json<StoredLesson>(),
  removedAt: 'text?',
})
export type LessonRow = RowOf<typeof lessons>

export const LESSON_TABLES = `
  CREATE TABLE lessons (
    id TEXT PRIMARY KEY,
    pipelineId TEXT NOT NULL REFERENCES pipelines (id) ON DELETE CASCADE,
    place INTEGER NOT NULL,
    lesson TEXT NOT NULL,
    removedAt TEXT
  ) STRICT;
  CREATE INDEX lessonsOfPipeline ON lessons (pipelineId, place);
`

/** Keys came in at any length once. */
export const SHORT_KEYS = `
  UPDATE lessons SET lesson = json_replace(lesson,
    '$.key', substr(lesson ->> '$.key', 1, 200),
    '$.fault', substr(lesson ->> '$.fault', 1, 200));
`

/** A Pipeline's Lessons, the oldest first. */
export function lessonsOf(store: Store, pipelineId: string): readonly LessonRow[] {
  return store.list(lessons, { pipelineId, removedAt: null }, 'place')
}

/** The Lesson that says the same already, other than one that is being changed. */
export function sameLesson(rows: readonly LessonRow[], text: string, except?: string): LessonRow | undefined {
  return rows.find(({ id, lesson }) => id !== except && lessonsSayTheSame(lesson.text, text))
}

/**
 * Keeps a Lesson. What a Member says again of one that Vellora found becomes theirs. What a Redo asks for again comes
 * last, since the later of two that disagree is followed. Any other repetition changes nothing. When the Pipeline has
 * all the Lessons that it may have, the oldest that Vellora keeps unchecked goes, and can be put back.
 */
export function saveLesson(
  { store, now }: Pick<Service, 'store' | 'now'>,
  pipelineId: string,
  draft: LessonDraft,
): 'kept' | 'merged' | 'known' | 'full' {
  const rows = lessonsOf(store, pipelineId)
  const at = new Date(now()).toISOString()
  const whose = whoseIs(draft)
  const known = rows.find(({ lesson }) => lesson.key === draft.key) ?? sameLesson(rows, draft.text)
  const isAskedAgain = draft.origin === 'asked' && known?.lesson.key !== draft.key
  if (known && (whose === 'vellora' || (known.lesson.whose === 'member' && !isAskedAgain))) return 'known'
  const [last] = store.list(lessons, { pipelineId }, 'place DESC LIMIT 1')
  const place = (last?.place ?? 0) + 1
  if (known) {
    // The Hebrew of the old words would not fit the new ones.
    changeLesson(store, known, { ...draft, he: draft.he, whose })
    if (isAskedAgain) store.change(lessons, { id: known.id }, { place })
    return 'merged'
  }
  if (whose === 'vellora' && wasRemoved(store, pipelineId, draft)) return 'known'
  if (rows.length >= LESSONS_MOST) {
    const going = rows.find(({ lesson }) => lesson.whose === 'vellora' && !lesson.checked)
    if (!going) return 'full'
    store.change(lessons, { id: going.id }, { lesson: { ...going.lesson, madeRoom: true }, removedAt: at })
  }
  store.insert(lessons, {
    id: randomUUID(),
    pipelineId,
    place,
    lesson: { ...draft, whose, at, checked: false },
    removedAt: null,
  })
  return 'kept'
}

export function changeLesson(store: Store, { id, lesson }: LessonRow, change: Partial<StoredLesson>): void {
  store.change(lessons, { id }, { lesson: { ...lesson, ...change } })
}

/**
 * What checks Posts for a Lesson: code or the look. `undefined` when the look has all the Lessons that it can judge.
 */
export function checkerFor(store: Store, { pipelineId, lesson }: LessonRow): LessonChecker | undefined {
  const fault = lesson.fault === undefined ? undefined : faultParts(lesson.fault)
  if (fault?.words !== undefined) return 'code'
  const judged = lessonsOf(store, pipelineId).filter(row => row.lesson.checkedBy === 'look')
  return judged.length < LOOK_LESSONS_MOST ? 'look' : undefined
}

/** Switches whether every Post is checked for a Lesson, by the one who can. */
export function switchLesson(
  { store, now }: Pick<Service, 'store' | 'now'>,
  row: LessonRow,
  checkedBy: LessonChecker | undefined,
  switchedBy: LessonWhose,
): void {
  const { checkedBy: _, checkedAt: __, ...lesson } = row.lesson
  const checked = checkedBy && { checkedBy, checkedAt: new Date(now()).toISOString() }
  store.change(
    lessons,
    { id: row.id },
    { lesson: { ...lesson, checked: checked !== undefined, ...checked, switchedBy } },
  )
}

export function dropOldLessons({ store, now }: Service): void {
  const before = new Date(now() - KEPT_REMOVED_MS).toISOString()
  store.run('DELETE FROM lessons WHERE removedAt < ?', before)
}

/** Whether somebody took away what the same fault had taught. */
function wasRemoved(store: Store, pipelineId: string, { fault }: LessonDraft): boolean {
  const all = fault === undefined ? [] : store.list(lessons, { pipelineId })
  return all.some(({ lesson, removedAt }) => removedAt !== null && !lesson.madeRoom && lesson.fault === fault)
}

function whoseIs({ origin }: LessonDraft): LessonWhose {
  return origin === 'build_fix' || origin === 'live_fix' ? 'vellora' : 'member'
}
