/*
 * Keeps a Pipeline's Lessons on the screen and carries out the edits a person makes to them. The
 * `add`, `remove` and `reword` handed out all go through `change`, which makes the window call,
 * asks for a new read and puts up the list that the service answered with. Removing a Lesson, or
 * adding one to a full list, can leave a toast whose action ends in `restore`. The second hook is
 * separate: it switches the check of one Lesson and holds its own busy and problem state.
 */
import { t } from '@vellora/records/core/words.ts'
import { LOOK_LESSONS_MOST } from '@vellora/records/lessons/checked-lessons.ts'
import { lessonEditProblemWords } from '@vellora/records/lessons/lesson-refusals.ts'
import { LESSONS_MOST, type Lesson } from '@vellora/records/lessons/lessons.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import { useRef, useState } from 'react'
import { answered } from '../../kit/state/reader.ts'
import { useLocalCopy } from '../../kit/state/use-local-copy.ts'
import type { ReadState } from '../../kit/state/use-read.ts'
import { lessonBackWords, lessonOffWords } from '../../logic/agent/ideas-and-lessons.ts'
import type { Builder } from '../builder.ts'

export type LessonsRead = ReadState<readonly Lesson[]>

/** `chart`: the sentence is about what a Post is made of, which is for the agent. */
export type LessonEditAnswer =
  | { readonly done: true; readonly lessons: readonly Lesson[] }
  | {
      readonly done: false
      readonly message: string
      readonly chart: boolean
      /** The same may work in a moment. */
      readonly retryable?: boolean
    }

type Toast = Builder['toast']
/**
 * Adding, removing, rewording and restoring are all handed to `change` in this shape, so each must
 * answer the way `add` does.
 */
type EditCall = () => ReturnType<typeof window.vellora.lessons.add>

/**
 * One shared array, so renders without a finished read give `useLocalCopy` the same reference
 * rather than a new empty list each time.
 */
const NO_LESSONS: readonly Lesson[] = []

/** Changes a Pipeline's Lessons. What a change answered shows until the next read. */
export function useLessons(pageId: string, pipelineId: string, read: LessonsRead, toast: Toast) {
  const { lessons } = window.vellora
  const [list, showAnswered] = useLocalCopy(read.phase === 'ready' ? read.value : NO_LESSONS)
  // Ids of Lessons whose removal is under way. They are filtered out of `reader` and not out of
  // `list`, so a failed removal brings its row back just by dropping the id.
  const [hidden, setHidden] = useState<readonly string[]>([])
  /** Those that the Undo on the screen puts back. */
  const undoable = useRef<readonly string[]>([])

  async function change(
    act: 'add' | 'reword' | 'restore',
    call: EditCall,
    threw: (value: string) => string,
  ): Promise<LessonEditAnswer> {
    const answer = await answered(call, threw)
    // Done after a failed call too, as the list may have changed all the same. A read that is
    // still loading is left to finish.
    if (read.phase !== 'loading') read.reload()
    // Two kinds of failure are told apart: here the call itself failed, and below the service
    // answered but refused the edit. Only this kind carries `retryable`, which `restore` relies
    // on.
    if (!answer.ok) {
      return { done: false, message: answer.message, chart: false, retryable: answer.retryable }
    }
    const edit = answer.value
    if (!edit.done) {
      return {
        done: false,
        message: lessonEditProblemWords(edit.problem, act) ?? '',
        chart: edit.problem === 'chart',
      }
    }
    showAnswered(edit.lessons)
    return { done: true, lessons: edit.lessons }
  }

  async function remove({ id }: Lesson) {
    setHidden(ids => [...ids, id])
    const answer = await change(
      'reword',
      () => lessons.remove(pageId, pipelineId, id),
      value => t('Vellora could not remove the Lesson: {problem}', { problem: value }),
    )
    // Runs whether or not the removal worked. After a success `change` has already put up the
    // answered list, so the id is no longer needed here.
    setHidden(ids => ids.filter(other => other !== id))
    if (!answer.done) return toast(answer.message, undefined, { isError: true })
    // Removals add up while their toast stands: after A and then B, the toast counts two and its
    // one Undo restores both.
    const ids = [...undoable.current, id]
    offerBack(lessonOffWords(ids.length), ids)
  }

  function offerBack(text: string, ids: readonly string[], isError = false) {
    const onGone = () => {
      undoable.current = []
    }
    toast(text, () => void restore(ids), { isError, onGone })
    // Set after the `toast` call, so that if showing this toast ends the earlier one, that one's
    // `onGone` cannot empty the new ids.
    undoable.current = ids
  }

  /** One that cannot come back keeps none of the others. */
  async function restore(ids: readonly string[]) {
    const left: string[] = []
    let problem: string | undefined
    for (const id of ids) {
      const answer = await change(
        'restore',
        () => lessons.restore(pageId, pipelineId, id),
        value => t('Vellora could not put the Lesson back: {problem}', { problem: value }),
      )
      if (answer.done) continue
      problem = answer.message
      if (answer.retryable) left.push(id)
    }
    // Say A comes back, B fails but is retryable, and C is refused: `problem` holds C's message,
    // `left` is [B], and the new toast offers to put back B alone. The last failure's message
    // wins.
    if (problem === undefined) toast(lessonBackWords(ids.length))
    else if (left.length > 0) offerBack(problem, left, true)
    else toast(problem, undefined, { isError: true })
  }

  async function add(text: string) {
    const answer = await change(
      'add',
      () => lessons.add(pageId, pipelineId, text),
      value => t('Vellora could not add the Lesson: {problem}', { problem: value }),
    )
    if (answer.done) tellWhatMadeRoom(answer.lessons)
    return answer
  }

  /** The service lets the oldest unchecked Lesson of Vellora's go when the list is full. */
  function tellWhatMadeRoom(after: readonly Lesson[]) {
    // `list` is still the one from the render that `add` was called in, so comparing it with
    // `after` shows what the call took away and what it brought.
    const isIn = (lessons: readonly Lesson[], { id }: Lesson) => lessons.some(lesson => lesson.id === id)
    const gone = list.find(lesson => lesson.whose === 'vellora' && !isIn(after, lesson))
    const added = after.find(lesson => !isIn(list, lesson))
    // A Lesson missing from a list that isn't full did not go to make room, so nothing is told
    // then.
    if (after.length < LESSONS_MOST || !gone || !added) return
    // The new Lesson has to leave first, or the full list would have no place for the old one. The
    // removal's own answer is not looked at; `restore` tells how it ended.
    const putBack = async () => {
      await answered(() => lessons.remove(pageId, pipelineId, added.id))
      await restore([gone.id])
    }
    const text = (window.vellora.language === 'he' && gone.he) || gone.text
    toast(t('The list was full, so this Lesson of Vellora’s went: “{text}”', { text }), () => void putBack())
  }

  // Only a finished read has a list to replace; a loading or failed one passes through as it is.
  const reader: LessonsRead =
    read.phase === 'ready' ? { ...read, value: list.filter(({ id }) => !hidden.includes(id)) } : read
  return {
    reader,
    /** Where the words for a Lesson, or for a new one, are kept until they are saved. */
    typedAt: (lesson?: Lesson) => `pipeline/${pipelineId}/lesson/${lesson?.id ?? 'new'}`,
    remove,
    add,
    // `basedOn` is the wording the edit started from, sent along with the new one.
    reword: ({ id, text: basedOn }: Lesson, text: string) =>
      change(
        'reword',
        () => lessons.reword(pageId, pipelineId, id, text, basedOn),
        value => t('Vellora could not reword the Lesson: {problem}', { problem: value }),
      ),
  }
}

/** The "Check every Post" switches. `busy` is the id of the Lesson being switched. */
export function useLessonCheck(pageId: string, pipelineId: string, reload: () => void) {
  const [busy, setBusy] = useState<string>()
  const [problem, setProblem] = useState<string>()

  async function switchLesson({ id }: Lesson, on: boolean) {
    setProblem(undefined)
    setBusy(id)
    // The reload sits inside the call, so it is skipped when `check` throws, but runs when the
    // service answers with a refusal.
    const answer = await answered(async () => {
      const switched = await window.vellora.lessons.check(pageId, pipelineId, id, on)
      reload()
      return switched
    })
    setProblem(switchProblem(answer))
    setBusy(undefined)
  }

  return { busy, problem, switchLesson }
}

/**
 * The outer `ok` says whether the call went through, the inner one whether the switch was
 * accepted. A refused switch is told as a full set of checked Lessons.
 */
function switchProblem(answer: WindowCallAnswer<{ readonly ok: boolean }>): string | undefined {
  if (!answer.ok) return answer.message
  if (answer.value.ok) return undefined
  return t('The AI look checks {most} Lessons already, and cannot take more. Switch one of them off first.', {
    most: LOOK_LESSONS_MOST,
  })
}
