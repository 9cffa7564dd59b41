import { fieldsOf, isNumber, isOneOf, isRecord, isText, recordsIn } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { addedLesson, type LessonDraft } from '@vellora/records/lessons/lesson-drafts.ts'
import { aboutWhatItIsMadeOf } from '@vellora/records/lessons/lesson-subject.ts'
import {
  LESSON_CHECKERS,
  LESSONS_AT_ONCE,
  type Lesson,
  type LessonChecker,
  readLessons,
} from '@vellora/records/lessons/lessons.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import { type OnlineAsk, onlineAsker, type SourceDependencies } from '../session/online-asker.ts'
import type { OnlineAnswered } from '../session/online-service.ts'
import {
  askOrThrow,
  askPipeline,
  EDITORS_CHANGE,
  isRefused,
  MEMBERS_SEE,
  problemsOf,
  requireStatus,
} from './pipeline-calls.ts'
import type { LessonEdit, LessonProblem, LessonSwitch } from './window-calls.ts'

/** No Lesson may go to make room for another. */
export class LessonsFull extends LibraryCacheError {
  override name = 'LessonsFull'

  constructor() {
    super(
      "The Pipeline's Lessons are all the Member's own or checked, so none may go to make room for the Member's new one.",
      false,
    )
  }
}

export type LessonsSource = {
  /** The oldest first. */
  readonly read: (pageId: string, pipelineId: string) => Promise<readonly Lesson[]>
  /** Answers how many the online service took. */
  readonly keep: (
    pageId: string,
    pipelineId: string,
    drafts: readonly LessonDraft[],
  ) => Promise<{ readonly kept: number }>
  readonly add: (pageId: string, pipelineId: string, text: string) => Promise<LessonEdit>
  readonly reword: (pageId: string, pipelineId: string, lessonId: string, text: string) => Promise<LessonEdit>
  readonly remove: (pageId: string, pipelineId: string, lessonId: string) => Promise<LessonEdit>
  readonly restore: (pageId: string, pipelineId: string, lessonId: string) => Promise<LessonEdit>
  /** Switches whether every Post is checked for a Lesson. */
  readonly check: (
    pageId: string,
    pipelineId: string,
    lessonId: string,
    checked: boolean,
  ) => Promise<LessonSwitch>
  /** Has the Lessons checked whose fault came back on the Post that was just made, and answers which. */
  readonly cameBack: (
    pageId: string,
    pipelineId: string,
  ) => Promise<readonly { readonly id: string; readonly by: LessonChecker }[]>
}

const EDITORS_TEACH = "Only an Editor of the Page can change its Pipelines' Lessons"

const CHART = { done: false, problem: 'chart' } as const

export function onlineLessons(dependencies: SourceDependencies): LessonsSource {
  const ask = onlineAsker(dependencies)

  async function keepBatch(pageId: string, pipelineId: string, lessons: readonly LessonDraft[]) {
    const call = {
      method: 'POST',
      path: pathOf(pageId, pipelineId),
      json: { lessons },
      what: "keep the Pipeline's Lessons",
      forbidden: EDITORS_CHANGE,
    }
    const answer = await askPipeline(ask, call)
    if (isRefused(answer, 400, 'invalid')) throw lessonsRefused(answer)
    if (isRefused(answer, 409, 'full')) throw new LessonsFull()
    requireStatus(answer, call)
    lessonsIn(answer)
    return countIn(answer, 'kept')
  }

  return {
    async read(pageId, pipelineId) {
      const call = {
        method: 'GET',
        path: pathOf(pageId, pipelineId),
        what: "read the Pipeline's Lessons",
        forbidden: MEMBERS_SEE,
      }
      return lessonsIn(await askOrThrow(ask, call))
    },

    async keep(pageId, pipelineId, drafts) {
      let kept = 0
      for (let start = 0; start < drafts.length; start += LESSONS_AT_ONCE) {
        kept += await keepBatch(pageId, pipelineId, drafts.slice(start, start + LESSONS_AT_ONCE))
      }
      return { kept }
    },

    async add(pageId, pipelineId, text) {
      const lesson = addedLesson(text)
      if (!lesson) throw new LibraryCacheError('There is nothing written to add as a Lesson.', false)
      if (aboutWhatItIsMadeOf(lesson.text)) return CHART
      const call = {
        method: 'POST',
        path: pathOf(pageId, pipelineId),
        json: { lessons: [lesson] },
        what: 'add a Lesson',
        forbidden: EDITORS_TEACH,
      }
      const answer = await askPipeline(ask, call)
      if (answer.status === 422) return CHART
      if (isRefused(answer, 409, 'full')) return { done: false, problem: 'full' }
      requireStatus(answer, call)
      const lessons = lessonsIn(answer)
      const isNew = countIn(answer, 'kept') + countIn(answer, 'merged') > 0
      return isNew ? { done: true, lessons } : { done: false, problem: 'same' }
    },

    async reword(pageId, pipelineId, lessonId, text) {
      if (aboutWhatItIsMadeOf(text)) return CHART
      const call = {
        method: 'PUT',
        path: pathOf(pageId, pipelineId, lessonId),
        json: { text },
        what: 'reword the Lesson',
        forbidden: EDITORS_TEACH,
      }
      const answer = await ask(call)
      if (answer.status === 422) return CHART
      if (answer.status === 400) {
        throw new LibraryCacheError("There is nothing written to put in that Lesson's place.", false)
      }
      return edited(answer, call, ['same'])
    },

    async remove(pageId, pipelineId, lessonId) {
      const path = pathOf(pageId, pipelineId, lessonId)
      const call = { method: 'DELETE', path, what: 'remove the Lesson', forbidden: EDITORS_TEACH }
      return edited(await ask(call), call, [])
    },

    async restore(pageId, pipelineId, lessonId) {
      const path = `${pathOf(pageId, pipelineId, lessonId)}/restore`
      const call = { method: 'POST', path, what: 'put the Lesson back', forbidden: EDITORS_TEACH }
      return edited(await ask(call), call, ['full', 'same'])
    },

    async check(pageId, pipelineId, lessonId, checked) {
      const call = {
        method: 'PUT',
        path: `${pathOf(pageId, pipelineId, encodeURIComponent(lessonId))}/checked`,
        json: { checked },
        what: 'switch the Lesson',
        forbidden: EDITORS_CHANGE,
        refusals: [{ status: 404, error: 'not_found', message: 'That Lesson is not there any more.' }],
      }
      const answer = await askPipeline(ask, call)
      if (isRefused(answer, 409, 'look_full')) return { ok: false, problem: 'look_full' }
      requireStatus(answer, call)
      return { ok: true, lessons: lessonsIn(answer) }
    },

    async cameBack(pageId, pipelineId) {
      const answer = await askOrThrow(ask, {
        method: 'POST',
        path: `${pathOf(pageId, pipelineId)}/came-back`,
        what: 'check the Lessons whose fault came back',
        forbidden: 'Only a Member who makes Posts can ask which Lessons are checked',
      })
      const { checked } = fieldsOf(answer.body)
      if (!Array.isArray(checked)) throw unreadable(answer)
      return recordsIn(checked).flatMap(({ id, by }) =>
        typeof id === 'string' && isOneOf(LESSON_CHECKERS, by) ? [{ id, by }] : [],
      )
    },
  }
}

function pathOf(pageId: string, pipelineId: string, lessonId?: string): string {
  const path = `/pages/${pageId}/pipelines/${pipelineId}/lessons`
  return lessonId === undefined ? path : `${path}/${lessonId}`
}

/** What became of an edit; it may be refused for these problems, and because the Lesson is gone. */
function edited(answer: OnlineAnswered, call: OnlineAsk, problems: readonly LessonProblem[]): LessonEdit {
  const problem = isRefused(answer, 404, 'not_found')
    ? 'gone'
    : problems.find(code => isRefused(answer, 409, code))
  if (problem) return { done: false, problem }
  requireStatus(answer, call)
  return { done: true, lessons: lessonsIn(answer) }
}

function lessonsIn(answer: OnlineAnswered): readonly Lesson[] {
  const lessons = readLessons(answer.body)
  if (!lessons) throw unreadable(answer)
  return lessons
}

function countIn(answer: OnlineAnswered, field: 'kept' | 'merged'): number {
  const count = fieldsOf(answer.body)[field]
  if (!isNumber(count)) throw unreadable(answer)
  return count
}

function unreadable({ body }: OnlineAnswered): LibraryCacheError {
  return isRecord(body)
    ? new LibraryCacheError(
        'The online service sent Lessons this version of Vellora cannot read. Update Vellora; if it is up to date, the online service is at fault.',
        false,
      )
    : new LibraryCacheError("The online service sent something that is not the Pipeline's Lessons.", true)
}

function lessonsRefused(answer: OnlineAnswered): LibraryCacheError {
  const { field } = fieldsOf(problemsOf(answer)?.[0])
  const which = isText(field) ? ` (its ${field})` : ''
  const form =
    'The online service would not take the Lessons{which}. Update Vellora; if it is up to date, the online service is at fault.'
  return new LibraryCacheError(sentence(form, { which }), false)
}
