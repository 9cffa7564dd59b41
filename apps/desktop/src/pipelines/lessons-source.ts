import { fieldsOf, isNumber, isOneOf, isRecord, isText, recordsIn } from '@vellora/records/core/parsed.ts'
import { sentence, type Wording } from '@vellora/records/core/sentence.ts'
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
import type { SourceDependencies } from '../session/online-asker.ts'
import { type AnswerCode, codeIn, type OnlineCall, onlineCalls, withCodes } from '../session/online-calls.ts'
import type { OnlineAnswered } from '../session/online-service.ts'
import { ABOUT_PIPELINES, EDITORS_CHANGE, MEMBERS_SEE } from './pipeline-calls.ts'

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

type LessonProblem = 'chart' | 'full' | 'same' | 'changed' | 'gone'

/** The Lessons as they stand after an edit, or why it was not done. */
export type LessonEdit =
  | { readonly done: true; readonly lessons: readonly Lesson[] }
  | { readonly done: false; readonly problem: LessonProblem }

type LessonSwitch =
  | { readonly ok: true; readonly lessons: readonly Lesson[] }
  | { readonly ok: false; readonly problem: 'look_full' }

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
  /** `basedOn` are the words that the person saw. */
  readonly reword: (
    pageId: string,
    pipelineId: string,
    lessonId: string,
    text: string,
    basedOn: string,
  ) => Promise<LessonEdit>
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
  const online = onlineCalls(dependencies, ABOUT_PIPELINES)

  async function keepBatch(pageId: string, pipelineId: string, lessons: readonly LessonDraft[]) {
    const answer = await online.send({
      method: 'POST',
      path: pathOf(pageId, pipelineId),
      json: { lessons },
      what: "keep the Pipeline's Lessons",
      forbidden: EDITORS_CHANGE,
      refusals: { '400 invalid': lessonsRefused, '409 full': () => new LessonsFull() },
    })
    lessonsIn(answer)
    return countIn(answer, 'kept')
  }

  /** An edit may be refused for these problems, and because the Lesson is gone. */
  async function edit(
    call: OnlineCall,
    problems: readonly LessonProblem[] = [],
    reads: readonly AnswerCode[] = [],
  ): Promise<LessonEdit> {
    const answer = await online.send({
      forbidden: EDITORS_TEACH,
      ...call,
      reads: [...reads, '404 not_found', ...withCodes(409, problems)],
    })
    if (answer.status === 422) return CHART
    if (answer.status === 404) return { done: false, problem: 'gone' }
    const problem = codeIn(answer, problems)
    return problem ? { done: false, problem } : { done: true, lessons: lessonsIn(answer) }
  }

  return {
    async read(pageId, pipelineId) {
      const answer = await online.send({
        method: 'GET',
        path: pathOf(pageId, pipelineId),
        what: "read the Pipeline's Lessons",
        forbidden: MEMBERS_SEE,
      })
      return lessonsIn(answer)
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
      const answer = await online.send({
        method: 'POST',
        path: pathOf(pageId, pipelineId),
        json: { lessons: [lesson] },
        what: 'add a Lesson',
        forbidden: EDITORS_TEACH,
        reads: [422, '409 full'],
      })
      if (answer.status === 422) return CHART
      if (answer.status === 409) return { done: false, problem: 'full' }
      const lessons = lessonsIn(answer)
      const isNew = countIn(answer, 'kept') + countIn(answer, 'merged') > 0
      return isNew ? { done: true, lessons } : { done: false, problem: 'same' }
    },

    async reword(pageId, pipelineId, lessonId, text, basedOn) {
      if (aboutWhatItIsMadeOf(text)) return CHART
      const call = {
        method: 'PUT',
        path: pathOf(pageId, pipelineId, lessonId),
        json: { text, basedOn },
        what: 'reword the Lesson',
        refusals: { 400: "There is nothing written to put in that Lesson's place." },
      }
      return edit(call, ['same', 'changed'], [422])
    },

    remove: (pageId, pipelineId, lessonId) =>
      edit({ method: 'DELETE', path: pathOf(pageId, pipelineId, lessonId), what: 'remove the Lesson' }),

    restore(pageId, pipelineId, lessonId) {
      const path = `${pathOf(pageId, pipelineId, lessonId)}/restore`
      return edit({ method: 'POST', path, what: 'put the Lesson back' }, ['full', 'same'])
    },

    async check(pageId, pipelineId, lessonId, checked) {
      const answer = await online.send({
        method: 'PUT',
        path: `${pathOf(pageId, pipelineId, encodeURIComponent(lessonId))}/checked`,
        json: { checked },
        what: 'switch the Lesson',
        forbidden: EDITORS_CHANGE,
        reads: ['409 look_full'],
        refusals: { '404 not_found': 'That Lesson is not there any more.' },
      })
      if (answer.status === 409) return { ok: false, problem: 'look_full' }
      return { ok: true, lessons: lessonsIn(answer) }
    },

    async cameBack(pageId, pipelineId) {
      const answer = await online.send({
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

function lessonsRefused(body: unknown): Wording {
  const { problems } = fieldsOf(body)
  const { field } = fieldsOf(Array.isArray(problems) ? problems[0] : undefined)
  const which = isText(field) ? ` (its ${field})` : ''
  const form =
    'The online service would not take the Lessons{which}. Update Vellora; if it is up to date, the online service is at fault.'
  return sentence(form, { which })
}
