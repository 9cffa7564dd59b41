import { isBoolean, isCount, isNotBlank, isWholePositive } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { ifGiven, matching, type Read, readerOf } from '../core/shape.ts'
import { RECENT_POSTS } from './pipeline-suggestion.ts'

/** On how many of the recent Posts a note is seen before it is offered as a Lesson. */
export const NOTE_TIP_AT = 3

const NOTE_KEY = /^note [0-9a-f]{14}$/
const isNoteKey = matching(NOTE_KEY)

/** A thing that the Checks noted again and again, for the Member to keep as a Lesson. */
export const readNoteTip = readerOf({
  key: isNoteKey,
  text: isNotBlank,
  /** The note in Hebrew. */
  he: ifGiven(isNotBlank),
  /** Whether each recent Post has the note. */
  seenOn: areMarks,
  postId: isRecordId,
  version: isWholePositive,
  /** The note's place on that Version. */
  note: isCount,
})
export type NoteTip = Read<typeof readNoteTip>

export function noteSeen({ seenOn }: Pick<NoteTip, 'seenOn'>): number {
  return seenOn.filter(Boolean).length
}

function areMarks(value: unknown): value is readonly boolean[] {
  return (
    Array.isArray(value) &&
    value.length === RECENT_POSTS &&
    value.every(isBoolean) &&
    noteSeen({ seenOn: value }) >= NOTE_TIP_AT
  )
}
