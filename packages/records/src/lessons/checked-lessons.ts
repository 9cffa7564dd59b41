import { checkOf } from '../builds/build-rounds.ts'
import type { FreeStepsFinding } from '../builds/free-steps.ts'
import type { CheckOutcome, CheckProblem, ChecksReport } from '../checks/checks.ts'
import { type JudgedPoints, LESSON_POINT_IDS } from '../checks/look/look-settings.ts'
import { type FaultParts, faultMatches, faultParts } from './fault-key.ts'
import { type Lesson, lessonsNote } from './lessons.ts'

const KNOWN_LEAD =
  'Lessons that this Post was made by. They are no points to judge: fail nothing because it keeps to one, and nothing only because one is not kept.'

/** How many Lessons the look holds a Post to. */
export const LOOK_LESSONS_MOST = LESSON_POINT_IDS.length

/** A sentence of what was found, and the Check it counts under. */
export type FoundSentence = { readonly check: number; readonly sentence: string }

type CodeLesson = { readonly lesson: Lesson; readonly fault: FaultParts }

export function lessonsForTheLook(lessons: readonly Lesson[]): readonly Lesson[] {
  return lessons
    .filter(({ checked, checkedBy }) => checked && checkedBy === 'look')
    .slice(0, LOOK_LESSONS_MOST)
}

/** The look's points with one more for each Lesson that it holds every Post to. */
export function withCheckedLessons<Points extends Pick<JudgedPoints, 'picture'>>(
  points: Points,
  lessons: readonly Lesson[],
): Points {
  const judged = [...lessonPointSentences(lessons)]
  if (judged.length === 0) return points
  const asked = judged.map(([id, text]) => [id, pointText(text)] as const)
  return { ...points, picture: new Map([...points.picture, ...asked]) }
}

/** The Lessons' own texts by their points. */
export function lessonPointSentences(lessons: readonly Lesson[]): ReadonlyMap<string, string> {
  return new Map(
    lessonsForTheLook(lessons).flatMap(({ text }, place) => {
      const id = LESSON_POINT_IDS[place]
      return id === undefined ? [] : [[id, text]]
    }),
  )
}

/** The look's prompt with the Lessons that it does not hold a Post to, so that it doesn't fail what they ask for. */
export function withKnownLessons(prompt: string, lessons: readonly Lesson[]): string {
  const judged = lessonsForTheLook(lessons)
  const note = lessonsNote(
    lessons.filter(lesson => !judged.includes(lesson)),
    KNOWN_LEAD,
  )
  return note === undefined ? prompt : `${prompt}\n\n${note}`
}

export function sentencesOfFreeSteps(
  findings: readonly Pick<FreeStepsFinding, 'from' | 'rule' | 'sentence'>[],
): readonly FoundSentence[] {
  return findings.map(finding => ({ check: checkOf(finding), sentence: finding.sentence }))
}

/**
 * Fails the Checks in which the fault of a Lesson shows again, as their notes or the free steps tell it. Gives the
 * very report when there is none.
 */
export function withCheckedLessonProblems(
  report: ChecksReport,
  { lessons, free }: { readonly lessons: readonly Lesson[]; readonly free: readonly FoundSentence[] },
): ChecksReport {
  const kept = lessons.flatMap((lesson): CodeLesson[] => {
    const isByCode = lesson.checked && lesson.checkedBy === 'code'
    const fault = isByCode && lesson.fault !== undefined ? faultParts(lesson.fault) : undefined
    return fault ? [{ lesson, fault }] : []
  })
  const checks = report.checks.map(outcome =>
    kept.reduce((judged, one) => withLessonProblem(judged, one, free), outcome),
  )
  const isChanged = checks.some((outcome, place) => outcome !== report.checks[place])
  return isChanged ? { ...report, passed: false, checks } : report
}

function withLessonProblem(
  outcome: CheckOutcome,
  { lesson, fault }: CodeLesson,
  free: readonly FoundSentence[],
): CheckOutcome {
  const { check, problems, notes = [] } = outcome
  if (fault.check !== check || problems.some(({ problem }) => faultMatches(fault, { check, problem }))) {
    return outcome
  }
  const note = notes.find(problem => faultMatches(fault, { check, problem }))
  const found = free.find(entry => faultMatches(fault, { check: entry.check, problem: entry.sentence }))
  const sentence = note ?? found?.sentence
  if (sentence === undefined) return outcome
  const problem: CheckProblem = {
    step: fault.step,
    problem: sentence,
    fix: `Make this Post so that it holds, as its Lesson says: ${lesson.text}`,
    ...(lesson.he !== undefined && { he: { problem: lesson.he } }),
  }
  const failed = { ...outcome, passed: false, problems: [...problems, problem] }
  return note === undefined ? failed : withoutNote(failed, note)
}

function withoutNote({ notes = [], notesHe = [], ...outcome }: CheckOutcome, note: string): CheckOutcome {
  const left = notes.filter(other => other !== note)
  const leftHe = notesHe.filter(({ of }) => !note.startsWith(of))
  return {
    ...outcome,
    ...(left.length > 0 && { notes: left }),
    ...(leftHe.length > 0 && { notesHe: leftHe }),
  }
}

function pointText(lesson: string): string {
  return `A Lesson of this Pipeline, checked on every Post: "${lesson}" Judge whether this Post keeps to it. For a fault the Lesson names, fail the point when this Post shows that fault again; for something the Member asked for, fail it when this Post does not do what was asked. It is about how this Post is made, never about what it is made of.`
}
