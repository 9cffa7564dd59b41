import type { Repair } from '@vellora/records/checks/fixes/repairs.ts'
import { hasHebrew } from '@vellora/records/core/has-hebrew.ts'
import { spokenIn, t } from '@vellora/records/core/words.ts'
import { LESSONS_MOST, type Lesson } from '@vellora/records/lessons/lessons.ts'
import { askedLesson, liveFixLessons } from '@vellora/records/lessons/live-fix-lessons.ts'
import type { RedoRoute } from '@vellora/records/making/redo/redo-route.ts'
import { messageOf } from '../base/error-message.ts'
import { LessonsFull } from '../pipelines/lessons-source.ts'
import type { LiveLessons, StartRedo } from './run-types.ts'

/**
 * Keeps a note that is about every Post. Where there is no room for it, the answer is what the person is told; the Post
 * itself can follow the note all the same.
 */
export async function keepAsk(
  live: LiveLessons | undefined,
  redo: Pick<StartRedo, 'id' | 'note'>,
  route: RedoRoute,
  signal: AbortSignal,
): Promise<{ readonly problem?: string; readonly notKept?: string }> {
  const lesson = live && askedLesson(redo, route)
  if (!lesson) return {}
  try {
    await live.keep([lesson], signal)
    return {}
  } catch (error) {
    if (error instanceof LessonsFull) return { notKept: noRoomFor(redo.note) }
    const message = messageOf(error)
    return {
      problem: `Vellora could not keep your note as a Lesson for the Pipeline's next Posts: ${message}`,
    }
  }
}

/** Keeps the faults that were fixed on this Post and on one before it. The Post is made, whatever becomes of them. */
export async function keepFixes(
  live: LiveLessons | undefined,
  repairs: readonly Repair[],
  lessons: (() => Promise<readonly Lesson[]>) | undefined,
  signal: AbortSignal,
): Promise<void> {
  if (!live || signal.aborted || !repairs.some(({ outcome }) => outcome === 'fixed')) return
  try {
    const earlier = await live.recent(signal)
    const drafts = liveFixLessons({ repairs, earlier, lessons: (await lessons?.()) ?? [] })
    if (drafts.length > 0) await live.keep(drafts, signal)
  } catch {
    // The next Post may teach them again.
  }
}

/** Has the online service look for Lessons whose fault came back on this Post. */
export async function checkComebacks(
  live: LiveLessons | undefined,
  repairs: readonly Repair[],
  signal: AbortSignal,
): Promise<void> {
  if (signal.aborted || repairs.length === 0) return
  await live?.cameBack?.(signal).catch(() => {})
}

/** In the language of the note, as all that its person is told about it. */
function noRoomFor(note: string): string {
  return spokenIn(hasHebrew(note) ? 'he' : 'en', () =>
    t(
      'Only this Post follows it: the Pipeline already has {most} Lessons. For the next Posts too, remove one on its Recipe tab, and add yours there.',
      { most: LESSONS_MOST },
    ),
  )
}
