import type { Repair } from '../checks/fixes/repairs.ts'
import { fieldsOf, isText, isTextList } from '../core/parsed.ts'
import { type Read, readable, readerOf } from '../core/shape.ts'
import type { RedoRoute } from '../making/redo/redo-route.ts'
import { type Fault, faultKey, faultOf } from './fault-key.ts'
import type { LessonDraft } from './lesson-drafts.ts'
import { aboutWhatItIsMadeOf } from './lesson-subject.ts'
import { lessonText, sameWords } from './lesson-text.ts'
import type { Lesson } from './lessons.ts'

/** Among how many of a Pipeline's Posts, the one just made included, a fault is looked for. */
export const LIVE_FIX_POSTS = 10
/** On how many of them it was fixed before it becomes a Lesson. */
export const LIVE_FIX_TIMES = 2

/** What was fixed on a Post, as the keys of its faults. */
const readFaults = readerOf({ postId: isText, faults: isTextList })
export type PostFaults = Read<typeof readFaults>

type LiveFixFacts = {
  readonly repairs: readonly Repair[]
  /** The Posts before this one, the latest first. */
  readonly earlier: readonly PostFaults[]
  readonly lessons: readonly Lesson[]
}

/** `undefined` for an answer that does not list Posts. */
export function readPostFaults(body: unknown): readonly PostFaults[] | undefined {
  const { posts } = fieldsOf(body)
  return Array.isArray(posts) ? readable(posts, readFaults) : undefined
}

/** The Lesson in a Redo's note, when it or a part of it says how every Post is to be made. */
export function askedLesson(
  { id, note }: { readonly id: string; readonly note: string },
  route: RedoRoute,
): LessonDraft | undefined {
  if (route.kind !== 'step') return undefined
  const asked = route.lasting ?? (route.everyPost ? note : '')
  const text = lessonText(asked)
  return text === '' || aboutWhatItIsMadeOf(asked)
    ? undefined
    : { key: `asked redo ${id}`, text, origin: 'asked' }
}

/** The Lesson that already tells of a fault. */
export function lessonOfFault(lessons: readonly Lesson[], fault: Fault): Lesson | undefined {
  const key = faultKey(fault)
  const fixes = lessons.filter(({ origin }) => origin === 'build_fix' || origin === 'live_fix')
  return (
    fixes.find(lesson => lesson.origin === 'live_fix' && lesson.key === key) ??
    fixes.find(lesson => lesson.fault === key) ??
    fixes.find(({ origin, text }) => origin === 'build_fix' && sameWords(text, fault.problem))
  )
}

/** The Lessons in what was fixed on this Post and on one before it. */
export function liveFixLessons({ repairs, earlier, lessons }: LiveFixFacts): readonly LessonDraft[] {
  const posts = earlier.slice(0, LIVE_FIX_POSTS - 1)
  const drafts: LessonDraft[] = []
  for (const repair of repairs) {
    if (repair.outcome !== 'fixed') continue
    const fault = faultOf(repair)
    const key = faultKey(fault)
    const times = 1 + posts.filter(({ faults }) => faults.includes(key)).length
    if (times < LIVE_FIX_TIMES || lessonOfFault(lessons, fault)) continue
    const text = lessonText(fault.problem)
    if (text === '' || drafts.some(draft => draft.key === key || sameWords(draft.text, text))) continue
    const he = lessonText(repair.finding.he?.problem ?? '')
    drafts.push({ key, text, ...(he !== '' && { he }), origin: 'live_fix', fault: key })
  }
  return drafts
}
