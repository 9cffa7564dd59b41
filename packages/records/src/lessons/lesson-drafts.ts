import type { BuildRecord } from '../builds/build-folder.ts'
import { buildFixed } from '../builds/build-result.ts'
import { isTakeChange } from '../builds/build-takes.ts'
import { capitalised } from '../core/capitalised.ts'
import { faultKey, faultOf } from './fault-key.ts'
import { aboutWhatItIsMadeOf } from './lesson-subject.ts'
import { hasWords, lessonText, lessonWordsKey, sameWords } from './lesson-text.ts'
import type { LessonOrigin } from './lessons.ts'

/** A Lesson as it is sent to be kept. */
export type LessonDraft = {
  readonly key: string
  readonly text: string
  readonly he?: string
  readonly origin: LessonOrigin
  readonly fault?: string
}

/** What a Member asked to have changed, for every later Post. */
export function memberChangeLesson(sentence: string, key: string): LessonDraft {
  return { key, text: lessonText(sentence), origin: 'asked' }
}

/** What a Build leaves to later Posts: the faults that it mended, and the changes that were asked for. */
export function lessonsOfBuild(record: BuildRecord, changes: readonly string[] = []): readonly LessonDraft[] {
  const made = `build ${record.costOk.at}`
  const fixes = buildFixed(record).map((repair, index): LessonDraft => {
    const he = lessonText(repair.finding.he?.problem ?? '')
    return {
      key: `${made} fix ${index + 1}`,
      text: lessonText(repair.finding.problem),
      ...(he !== '' && { he }),
      origin: 'build_fix',
      fault: faultKey(faultOf(repair)),
    }
  })
  const asked = changes.flatMap((sentence, index) =>
    isTakeChange(sentence) || aboutWhatItIsMadeOf(sentence)
      ? []
      : [memberChangeLesson(sentence, `${made} change ${index + 1}`)],
  )
  const drafts = [...fixes, ...asked].filter(({ text }) => text !== '')
  return drafts.filter(
    ({ text }, index) => drafts.findIndex(earlier => sameWords(earlier.text, text)) === index,
  )
}

/** The key by which an added Lesson is found again in the answer. */
export function addedLessonKey(text: string): string {
  return lessonWordsKey('added', text)
}

/** A Lesson in the Member's own words. A text without a letter or number is none: all such share a key. */
export function addedLesson(typed: string): LessonDraft | undefined {
  const text = capitalised(lessonText(typed))
  return hasWords(text) ? { key: addedLessonKey(text), text, origin: 'added' } : undefined
}
