import {
  fieldsOf,
  isBoolean,
  isRecord,
  isWholePositive,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { isRecordId } from '../../core/record-id.ts'
import { oneOf, optional, type Read, readable, readerOf, wholeList } from '../../core/shape.ts'
import { TALKING_RULES, type TalkingPlan, type WordRange } from './talking.ts'
import { inOrder, RANGE, readPart } from './talking-kept.ts'

const { moreParts: PARTS_MOST } = TALKING_RULES

/** Asks for Posts made from other parts of a Talking Post's clip. */
export type SnapRequest = {
  readonly postId: string
  /** The number of the Version that was looked at. */
  readonly version: number
  readonly parts: readonly WordRange[]
}

const readRow = inOrder(
  readerOf({
    ...RANGE,
    postId: isRecordId,
    made: isBoolean,
    /** It costs something, so that whoever pays sees the price first. */
    toPickUp: optional(oneOf([true])),
    /** The computer that has the clip is off. */
    computerOff: optional(oneOf([true])),
  }),
)
export type SnapAnswer = { readonly posts: readonly Read<typeof readRow>[] }

/** The part of another Post's clip that a Post is made from. */
const readSource = inOrder(readerOf({ sourcePostId: isRecordId, ...RANGE }))
export type TalkingSnap = Read<typeof readSource>

/** A Post that was made from another part of a Talking Post's clip. */
const readSnapped = inOrder(readerOf({ ...RANGE, postId: isRecordId }))
export type SnappedPost = Read<typeof readSnapped>

export function readSnapRequest(value: unknown): ReadResult<SnapRequest> {
  const refused = (why: string) => unreadable(`Snap into reels ${why}.`)
  if (!isRecord(value)) return refused('needs a Post, a Version and the parts to make')
  const { postId, version, parts } = value
  if (!isRecordId(postId)) return refused('needs the Post the parts are of')
  if (!isWholePositive(version)) return refused('needs the number of the Version that was looked at')
  if (!isShortList(parts)) return refused(`needs 1 to ${PARTS_MOST} parts`)
  const read = readable(parts, readPart)
  if (read.length < parts.length) {
    return refused('needs each part to be a stretch of words, from one to a later one')
  }
  if (new Set(read.map(({ from, to }) => `${from} ${to}`)).size < read.length) {
    return refused('needs each part once')
  }
  return { ok: true, value: { postId, version, parts: read } }
}

export function readSnapAnswer(body: unknown): ReadResult<SnapAnswer> {
  const { posts } = fieldsOf(body)
  if (!isShortList(posts)) return unreadable('The answer to Snap into reels is not a list of Posts.')
  const read = wholeList(posts, readRow)
  return read
    ? { ok: true, value: { posts: read } }
    : unreadable("The answer to Snap into reels has a Post that is not a part's.")
}

export function readTalkingSnap(value: unknown): ReadResult<TalkingSnap> {
  const source = readSource(value)
  return source
    ? { ok: true, value: source }
    : unreadable('The part a Post was snapped from is not a stretch of words of a Post.')
}

/** What does not read is left out. */
export function readTalkingSnapped(value: unknown): readonly SnappedPost[] {
  return Array.isArray(value) ? readable(value, readSnapped) : []
}

/** What keeps a plan from being one of the part that its Post is made from; the sentences go to the AI. */
export function talkingSnapProblems(
  { keep, more }: Pick<TalkingPlan, 'keep' | 'more'>,
  { from, to }: WordRange,
): readonly string[] {
  return [
    ...(keep.from === from && keep.to === to
      ? []
      : [`keep must be exactly the part this Post is made from, from word ${from} to word ${to}.`]),
    ...(more.length > 0 ? ["more must be [], this Post is already one of the clip's other parts."] : []),
  ]
}

function isShortList(value: unknown): value is readonly unknown[] {
  return Array.isArray(value) && value.length > 0 && value.length <= PARTS_MOST
}
