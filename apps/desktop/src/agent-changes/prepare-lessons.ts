import { CHANGED_SINCE } from '@vellora/records/agent/changes/agent-change-frame.ts'
import {
  type LessonChangeShown,
  type LessonEditAsked,
  type LessonStep,
  lessonStillAsLeft,
  lessonThatWent,
  prepareLessonEdit,
  readLessonPutBack,
} from '@vellora/records/agent/changes/agent-lessons.ts'
import { addedLessonKey } from '@vellora/records/lessons/lesson-drafts.ts'
import { lessonEditProblemWords } from '@vellora/records/lessons/lesson-refusals.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import type { LessonEdit } from '../pipelines/lessons-source.ts'
import { LESSONS_CHANNELS } from '../pipelines/window-calls.ts'
import { NO_SUCH_PIPELINE, pipelinesOf } from './prepare-pipeline.ts'
import {
  answerValue,
  type ChangePreparer,
  type PutBack,
  readFirst,
  stepAt,
  undoable,
} from './prepared-change.ts'

const LESSONS = "that Pipeline's Lessons"
const MERGED = 'Another Lesson already said this, so there is nothing to put back.'

export const prepareLessonChange: ChangePreparer<LessonEditAsked> = async (asked, context) => {
  const { page, call, language } = context
  const ids = [page.id, asked.pipeline] as const
  const list = await readFirst(LESSONS, pipelinesOf(context))
  if (!list.ok) return list
  const name = list.value.pipelines.find(({ id }) => id === asked.pipeline)?.name
  if (name === undefined) return NO_SUCH_PIPELINE
  const lessons = await readFirst(LESSONS, answerValue(call(LESSONS_CHANNELS.read, ...ids)))
  if (!lessons.ok) return lessons
  const prepared = prepareLessonEdit(asked, lessons.value, name, page.id)
  if (!prepared.ok) return prepared

  const { card, step } = prepared
  let ended = card
  const change = undoable<LessonStep>(card, step, async () => {
    if (step.edit === 'remove') {
      await lessonsAfter('add', call(LESSONS_CHANNELS.remove, ...ids, step.lessonId))
      return step
    }
    if (step.edit === 'reword') {
      const { lessonId, text, was } = step
      await lessonsAfter('reword', call(LESSONS_CHANNELS.reword, ...ids, lessonId, text, was))
      return step
    }
    const before = await answerValue(call(LESSONS_CHANNELS.read, ...ids))
    const after = await lessonsAfter('add', call(LESSONS_CHANNELS.add, ...ids, step.text))
    const went = lessonThatWent(before, after)
    if (went) {
      const wentFor = (language === 'he' && went.he) || went.text
      ended = { ...card, lesson: { edit: 'add', text: step.text, wentFor } }
    }
    const added = after.find(({ key }) => key === addedLessonKey(step.text))
    // The online service merges a Lesson into one that says the same, which is not this card's to remove.
    return added && { ...step, lessonId: added.id, ...(went && { wentId: went.id }) }
  })
  return { ...change, ended: () => ended }
}

export const lessonPutBack: PutBack<LessonChangeShown> = (putBack, card, call) => async index => {
  const step = stepAt(readLessonPutBack(putBack, card, 1), index, MERGED)
  const { edit, lessonId, was = '', wentId } = step
  const ids = [card.pageId, step.pipelineId] as const
  if (edit === 'remove') return lessonsAfter('restore', call(LESSONS_CHANNELS.restore, ...ids, lessonId))
  const now = await answerValue(call(LESSONS_CHANNELS.read, ...ids))
  if (!lessonStillAsLeft(card, step, now)) throw new Error(CHANGED_SINCE)
  const left = now.find(({ id }) => id === lessonId)?.text ?? ''
  if (edit === 'reword') {
    return lessonsAfter('reword', call(LESSONS_CHANNELS.reword, ...ids, lessonId, was, left))
  }
  await lessonsAfter('add', call(LESSONS_CHANNELS.remove, ...ids, lessonId))
  // It stays away where somebody has taken its place since.
  return wentId !== undefined && answerValue(call(LESSONS_CHANNELS.restore, ...ids, wentId))
}

/** `act` chooses the words for a list that is full. */
async function lessonsAfter(
  act: 'add' | 'reword' | 'restore',
  editing: Promise<WindowCallAnswer<LessonEdit>>,
) {
  const edit = await answerValue(editing)
  if (!edit.done) throw new Error(lessonEditProblemWords(edit.problem, act))
  return edit.lessons
}
