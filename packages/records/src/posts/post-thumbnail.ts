import { isCount, isOneOf, isRecord, isWholePositive } from '../core/parsed.ts'
import { COVER_SOURCES, type CoverSource } from './cover/post-cover.ts'
import { isPictureCount } from './pipeline-format.ts'
import { BEING_MADE_STATES, type PostState, WAITING_STATES } from './post-states.ts'

/** How many pictures a thumbnail shows as a stack. */
export const PICTURE_STACK_DEPTH = 3

/** The states in which a Post is being made and nothing holds it up. */
export const MAKING_GOES_ON: readonly PostState[] = BEING_MADE_STATES.filter(
  state => !isOneOf(WAITING_STATES, state),
)

export const PICTURE_RATIOS = ['4:5', '9:16'] as const

/** The cover of a Post's Version. */
export type PostCoverRef = {
  readonly version: number
  readonly source: CoverSource
  /** The moment of the video that it shows. */
  readonly ms: number | null
  readonly bytes: number
}

/** The pictures of a Post's Version. */
export type PostPicturesRef = {
  readonly version: number
  readonly count: number
  readonly ratio: (typeof PICTURE_RATIOS)[number]
  /** The numbers of the pictures to show first. */
  readonly first: readonly number[]
}

export function readPostCoverRef(value: unknown): PostCoverRef | undefined {
  if (!isRecord(value)) return undefined
  const { version, source, bytes, ms = null } = value
  if (!isWholePositive(version) || !isOneOf(COVER_SOURCES, source) || !isWholePositive(bytes))
    return undefined
  return ms === null || isCount(ms) ? { version, source, ms, bytes } : undefined
}

export function readPostPicturesRef(value: unknown): PostPicturesRef | undefined {
  if (!isRecord(value)) return undefined
  const { version, count, ratio, first } = value
  if (!isWholePositive(version) || !isPictureCount(count) || !isOneOf(PICTURE_RATIOS, ratio)) return undefined
  if (!Array.isArray(first) || first.length < 1 || first.length > Math.min(PICTURE_STACK_DEPTH, count)) {
    return undefined
  }
  const numbers = Array.from(first)
  return numbers.every(isWholePositive) ? { version, count, ratio, first: numbers } : undefined
}
