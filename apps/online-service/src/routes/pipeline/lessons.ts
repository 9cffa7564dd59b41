import { textStart } from '@vellora/records/core/cut-text.ts'
import { fieldsOf, isOneOf, isText, recordsIn } from '@vellora/records/core/parsed.ts'
import { faultKey, faultOf } from '@vellora/records/lessons/fault-key.ts'
import type { LessonDraft } from '@vellora/records/lessons/lesson-drafts.ts'
import { aboutWhatItIsMadeOf } from '@vellora/records/lessons/lesson-subject.ts'
import { hasWords, lessonText } from '@vellora/records/lessons/lesson-text.ts'
import {
  LESSON_KEY_MOST,
  LESSON_ORIGINS,
  LESSONS_AT_ONCE,
  LESSONS_MOST,
} from '@vellora/records/lessons/lessons.ts'
import { LIVE_FIX_POSTS } from '@vellora/records/lessons/live-fix-lessons.ts'
import type { Store } from '../../base/database.ts'
import { invalid, notFound, refuse } from '../../base/refusal.ts'
import {
  changeLesson,
  checkerFor,
  dropOldLessons,
  LESSON_TABLES,
  type LessonRow,
  lessons,
  lessonsOf,
  SHORT_KEYS,
  sameLesson,
  saveLesson,
  switchLesson,
} from '../../domain/lessons.ts'
import type { Pipeline } from '../../domain/pipelines.ts'
import { posts, postVersions } from '../../domain/posts/posts.ts'
import { type Answer, ok } from '../../http/answer.ts'
import type { Area, PageCall } from '../../http/route.ts'
import { pipelineAsked } from './pipeline-asked.ts'

const PIPELINE = '/pages/{pageId}/pipelines/{pipelineId}'
const LESSONS = `${PIPELINE}/lessons`
const LESSON = `${LESSONS}/{lessonId}`

/** What every later Post of a Pipeline keeps, and the faults from which that is learned. */
export const lessonsArea: Area = {
  routes: [
    { method: 'GET', path: LESSONS, access: 'viewer', answer: list },
    { method: 'POST', path: LESSONS, access: 'editor', answer: saveLessons },
    { method: 'POST', path: `${LESSONS}/came-back`, access: 'editor', answer: cameBack },
    { method: 'PUT', path: LESSON, access: 'editor', answer: reword },
    { method: 'DELETE', path: LESSON, access: 'editor', answer: remove },
    { method: 'POST', path: `${LESSON}/restore`, access: 'editor', answer: restore },
    { method: 'PUT', path: `${LESSON}/checked`, access: 'editor', answer: check },
    { method: 'GET', path: `${PIPELINE}/recent-fixes`, access: 'editor', answer: recentFixes },
  ],
  migrations: { area: 'lessons', scripts: [LESSON_TABLES, SHORT_KEYS] },
  timePasses: dropOldLessons,
}

function list(call: PageCall): Answer {
  return ok(lessonsNow(call, pipelineAsked(call)))
}

function saveLessons(call: PageCall): Answer {
  const { service, body } = call
  const pipeline = pipelineAsked(call)
  const given = fieldsOf(body).lessons
  const drafts = recordsIn(given).map(readDraft)
  const isList = Array.isArray(given) && drafts.length === given.length
  if (!isList || drafts.length === 0 || drafts.length > LESSONS_AT_ONCE) {
    invalid([{ field: 'lessons', rule: 'invalid' }])
  }
  if (drafts.some(({ origin, text }) => origin === 'added' && aboutWhatItIsMadeOf(text))) aboutTheChart()
  const outcomes = service.store.transaction(() =>
    drafts.map(draft => {
      const outcome = saveLesson(service, pipeline.id, draft)
      return outcome === 'full' ? refuse(409, 'full') : outcome
    }),
  )
  const count = (wanted: string) => outcomes.filter(outcome => outcome === wanted).length
  return changed(call, pipeline, { kept: count('kept'), merged: count('merged') })
}

/** The Member's own from now on, whoever found it. */
function reword(call: PageCall): Answer {
  const { store } = call.service
  const pipeline = pipelineAsked(call)
  const lesson = lessonAsked(call, pipeline)
  const { text: typed, basedOn } = fieldsOf(call.body)
  const text = typeof typed === 'string' ? lessonText(typed) : ''
  if (!hasWords(text)) invalid([{ field: 'text', rule: 'required' }])
  if (aboutWhatItIsMadeOf(text)) aboutTheChart()
  if (basedOn !== undefined && basedOn !== lesson.lesson.text) refuse(409, 'changed')
  if (sameLesson(lessonsOf(store, pipeline.id), text, lesson.id)) refuse(409, 'same')
  // The Hebrew of the old words would not fit the new ones.
  changeLesson(store, lesson, { text, he: undefined, whose: 'member' })
  return changed(call, pipeline)
}

function remove(call: PageCall): Answer {
  const { store, now } = call.service
  const pipeline = pipelineAsked(call)
  const { id } = lessonAsked(call, pipeline)
  store.change(lessons, { id }, { removedAt: new Date(now()).toISOString() })
  return changed(call, pipeline)
}

function restore(call: PageCall): Answer {
  const { store } = call.service
  const pipeline = pipelineAsked(call)
  const removed = store.find(lessons, { id: call.path('lessonId'), pipelineId: pipeline.id }) ?? notFound()
  const there = lessonsOf(store, pipeline.id)
  if (sameLesson(there, removed.lesson.text, removed.id)) refuse(409, 'same')
  if (removed.removedAt !== null && there.length >= LESSONS_MOST) refuse(409, 'full')
  const lesson = { ...removed.lesson, madeRoom: undefined }
  store.change(lessons, { id: removed.id }, { lesson, removedAt: null })
  return changed(call, pipeline)
}

function check(call: PageCall): Answer {
  const { service, body } = call
  const pipeline = pipelineAsked(call)
  const lesson = lessonAsked(call, pipeline)
  const { checked } = fieldsOf(body)
  if (typeof checked !== 'boolean') invalid([{ field: 'checked', rule: 'invalid' }])
  if (checked !== lesson.lesson.checked) {
    const checker = checked ? (checkerFor(service.store, lesson) ?? refuse(409, 'look_full')) : undefined
    switchLesson(service, lesson, checker, 'member')
  }
  return changed(call, pipeline)
}

/** A fault that was mended again although there is a Lesson about it: from now on every Post is checked for it. */
function cameBack(call: PageCall): Answer {
  const { service } = call
  const { store } = service
  const pipeline = pipelineAsked(call)
  const [{ faults = [] } = {}] = mendedPosts(store, pipeline, null, 1)
  const back = lessonsOf(store, pipeline.id).filter(
    ({ lesson: { checked, switchedBy, fault } }) =>
      !checked && switchedBy !== 'member' && fault !== undefined && faults.includes(fault),
  )
  const checked = back.flatMap(row => {
    const by = checkerFor(store, row)
    if (!by) return []
    switchLesson(service, row, by, 'vellora')
    return [{ id: row.id, by }]
  })
  if (checked.length > 0) service.live.changed(pipeline.pageId, 'pipelines')
  return ok({ checked })
}

/** The last Posts before the one that is being made. */
function recentFixes(call: PageCall): Answer {
  const except = call.url.searchParams.get('except')
  return ok({ posts: mendedPosts(call.service.store, pipelineAsked(call), except, LIVE_FIX_POSTS - 1) })
}

/** The last Posts that were made, the newest first, with the keys of the faults that were mended on them. */
function mendedPosts(store: Store, pipeline: Pipeline, except: string | null, most: number) {
  const sql = `SELECT posts.* FROM posts JOIN postVersions ON postId = posts.id
    WHERE pipelineId = ? AND posts.id IS NOT ? GROUP BY posts.id ORDER BY max(createdAt) DESC LIMIT ?`
  return store.select(posts, sql, pipeline.id, except, most).map(({ id: postId }) => {
    const repairs = store.list(postVersions, { postId }).flatMap(({ extras }) => extras.repairs ?? [])
    const mended = repairs.filter(({ outcome }) => outcome === 'fixed')
    return { postId, faults: [...new Set(mended.map(repair => faultKey(faultOf(repair))))] }
  })
}

function lessonAsked({ service, path }: PageCall, { id: pipelineId }: Pipeline): LessonRow {
  return service.store.find(lessons, { id: path('lessonId'), pipelineId, removedAt: null }) ?? notFound()
}

function changed(call: PageCall, pipeline: Pipeline, counts = {}): Answer {
  call.service.live.changed(pipeline.pageId, 'pipelines')
  return ok({ ...lessonsNow(call, pipeline), ...counts })
}

function lessonsNow({ service }: PageCall, { id }: Pipeline) {
  return { lessons: lessonsOf(service.store, id).map(row => ({ id: row.id, ...row.lesson })) }
}

function aboutTheChart(): never {
  refuse(422, 'chart')
}

function readDraft({ key, text, he, origin, fault }: Readonly<Record<string, unknown>>): LessonDraft {
  const words = typeof text === 'string' ? lessonText(text) : ''
  if (!isText(key)) invalid([{ field: 'key', rule: 'required' }])
  if (!hasWords(words)) invalid([{ field: 'text', rule: 'required' }])
  if (!isOneOf(LESSON_ORIGINS, origin)) invalid([{ field: 'origin', rule: 'invalid' }])
  return {
    key: textStart(key, LESSON_KEY_MOST),
    text: words,
    ...(isText(he) && { he: lessonText(he) }),
    origin,
    ...(isText(fault) && { fault: textStart(fault, LESSON_KEY_MOST) }),
  }
}
