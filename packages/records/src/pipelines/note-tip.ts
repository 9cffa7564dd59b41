import { fieldsOf, isCount, isNotBlank, isWholePositive } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { RECENT_POSTS } from './pipeline-suggestion.ts'

/** On how many of the recent Posts a note is seen before it is offered as a Lesson. */
export const NOTE_TIP_AT = 3

const NOTE_KEY = /^note [0-9a-f]{14}$/

/** A thing that the Checks noted again and again, for the Member to keep as a Lesson. */
export type NoteTip = {
  readonly key: string
  readonly text: string
  /** The note in Hebrew. */
  readonly he?: string
  /** Whether each recent Post has the note. */
  readonly seenOn: readonly boolean[]
  readonly postId: string
  readonly version: number
  /** The note's place on that Version. */
  readonly note: number
}

export function noteSeen({ seenOn }: Pick<NoteTip, 'seenOn'>): number {
  return seenOn.filter(Boolean).length
}

export function readNoteTip(value: unknown): NoteTip | undefined {
  const { key, text, he, seenOn, postId, version, note } = fieldsOf(value)
  if (typeof key !== 'string' || !NOTE_KEY.test(key) || !isNotBlank(text)) return undefined
  if (he !== undefined && !isNotBlank(he)) return undefined
  if (!isMarks(seenOn) || noteSeen({ seenOn }) < NOTE_TIP_AT) return undefined
  if (!isRecordId(postId) || !isWholePositive(version) || !isCount(note)) return undefined
  return { key, text, ...(he !== undefined && { he }), seenOn, postId, version, note }
}

function isMarks(value: unknown): value is readonly boolean[] {
  return (
    Array.isArray(value) && value.length === RECENT_POSTS && value.every(mark => typeof mark === 'boolean')
  )
}
