import { lessonsSayTheSame } from '@vellora/records/lessons/lesson-text.ts'
import { canKeepNote, worthKnowingLessons } from '@vellora/records/lessons/worth-knowing-lesson.ts'
import type { KeptNote } from '@vellora/records/post-sheet/changes/post-changes.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import type { LessonsSource } from '../pipelines/lessons-source.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'

const VERSION_GONE = 'That Version of the Post is not there any more. Look at the Post again.'
const NOT_AN_EDITOR = 'Only an Editor of the Page can keep a note for every later Post.'
const NOTE_GONE = 'That note is not there any more. Look at the Post again.'

/** The window names a note only by its place, so no other text can become a Lesson this way. */
export function worthKnowingKeeper(
  readSheet: (pageId: string, postId: string) => Promise<PostSheet>,
  lessons: Pick<LessonsSource, 'read' | 'keep'>,
) {
  return {
    async keptNotes(pageId: string, postId: string, version: number): Promise<readonly boolean[]> {
      const sheet = await readSheet(pageId, postId)
      const notes = notesOf(sheet, version)
      if (notes.length === 0) return []
      const kept = await lessons.read(pageId, sheet.pipelineId)
      return notes.map(note =>
        kept.some(({ key, text }) => key === note.key || lessonsSayTheSame(text, note.text)),
      )
    },
    async keepNote(pageId: string, postId: string, version: number, note: number): Promise<KeptNote> {
      const sheet = await readSheet(pageId, postId)
      if (!canKeepNote(sheet.access)) throw new LibraryCacheError(NOT_AN_EDITOR, false)
      const draft = notesOf(sheet, version)[note]
      if (!draft) throw new LibraryCacheError(NOTE_GONE, false)
      const { kept } = await lessons.keep(pageId, sheet.pipelineId, [draft])
      return { note, added: kept > 0 }
    },
  }
}

function notesOf({ versions }: PostSheet, number: number) {
  const version = versions.find(made => made.number === number)
  if (!version) throw new LibraryCacheError(VERSION_GONE, false)
  return worthKnowingLessons(version.checks ?? []).map(({ draft }) => draft)
}
