import { isCount, isOneOf, isText, isWholePositive } from '../core/parsed.ts'
import { nullIfAbsent, oneOf, onlyIf, optional, type Read, readerOf, wholeListOf } from '../core/shape.ts'
import { COVER_SOURCES } from './cover/post-cover.ts'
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
export const readPostCoverRef = readerOf({
  version: isWholePositive,
  source: oneOf(COVER_SOURCES),
  /** The moment of the video that it shows. */
  ms: nullIfAbsent(isCount),
  bytes: isWholePositive,
})
export type PostCoverRef = Read<typeof readPostCoverRef>

/** The pictures of a Post's Version. */
const readPicturesRef = readerOf({
  version: isWholePositive,
  count: isPictureCount,
  ratio: oneOf(PICTURE_RATIOS),
  /** The numbers of the pictures to show first. */
  first: wholeListOf(onlyIf(isWholePositive)),
  /** The words on the first picture. */
  says: optional(isText),
})
export type PostPicturesRef = Read<typeof readPicturesRef>

export function readPostPicturesRef(value: unknown): PostPicturesRef | undefined {
  const pictures = readPicturesRef(value)
  const shown = pictures?.first.length ?? 0
  return pictures && shown > 0 && shown <= Math.min(PICTURE_STACK_DEPTH, pictures.count)
    ? pictures
    : undefined
}
