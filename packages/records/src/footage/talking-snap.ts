import { fieldsOf } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import type { WordRange } from './talking.ts'
import { readPart } from './talking-kept.ts'

/** A Post that was made from another part of a Talking Post's clip. */
export type SnappedPost = WordRange & { readonly postId: string }

/** What does not read is left out. */
export function readTalkingSnapped(value: unknown): readonly SnappedPost[] {
  return Array.isArray(value) ? Array.from(value, readSnapped).filter(snapped => snapped !== undefined) : []
}

function readSnapped(value: unknown): SnappedPost | undefined {
  const { postId } = fieldsOf(value)
  const part = readPart(value)
  return part && isRecordId(postId) ? { ...part, postId } : undefined
}
