import { wholeSentence } from '../checks/words/finding-sentences.ts'
import { accessAtLeast } from '../people/page.ts'
import { SAVE_PIPELINES_ACCESS } from '../pipelines/pipeline.ts'
import { type VersionCheck, worthKnowingSentences } from '../post-sheet/version-checks.ts'
import type { LessonDraft } from './lesson-drafts.ts'
import { lessonText, lessonWordsKey } from './lesson-text.ts'

/** A note of the Checks that an Editor may keep as a Lesson. */
export type WorthKnowingLesson = {
  /** The Check's number, from 1. */
  readonly check: number
  readonly draft: LessonDraft
}

export function canKeepNote(access: unknown): boolean {
  return accessAtLeast(access, SAVE_PIPELINES_ACCESS)
}

/** What a Version's Checks found worth knowing, as Lessons for the Posts to come. */
export function worthKnowingLessons(checks: readonly VersionCheck[]): readonly WorthKnowingLesson[] {
  return worthKnowingSentences(checks).map(({ check, sentence, said: translations = [] }) => {
    const note = withoutPlace(sentence)
    const text = lessonText(note) || lessonText(sentence)
    const inHebrew = translations.find(({ of }) => wholeSentence(of) === wholeSentence(note))
    const he = lessonText(inHebrew?.problem ?? '')
    const key = lessonWordsKey('note', text)
    return { check, draft: { key, text, ...(he !== '' && { he }), origin: 'worth_knowing' } }
  })
}

/** A note without the place at its end, which stands in brackets and is only that Post's. */
function withoutPlace(sentence: string): string {
  const note = sentence.trim()
  if (!note.endsWith(')')) return note
  const start = openingOf(note)
  return start > 0 && /\s/.test(note.charAt(start - 1)) ? note.slice(0, start).trim() : note
}

/** Where the bracket opens that the last character closes; -1 when none does. */
function openingOf(note: string): number {
  let depth = 0
  for (let place = note.length - 1; place >= 0; place -= 1) {
    const character = note.charAt(place)
    if (character === ')') depth += 1
    if (character === '(') depth -= 1
    if (depth === 0) return place
  }
  return -1
}
