import {
  isAbsent,
  isNotBlank,
  isNotNegative,
  isNumber,
  isPositive,
  isString,
  isText,
  isTime,
} from '../../core/parsed.ts'
import { by, cutTo, needs, oneOf, type Read, readerOf, resultReaderOf } from '../../core/shape.ts'
import {
  CLIP_KINDS,
  CLIP_PLATFORMS,
  type ClipBox,
  isClipFolderName,
  isClipScore,
  readClipBox,
} from './clip.ts'

/** Hundreds of Clips may wait on a Page, and all of them stand on its Members' Home. */
const TEXT_MOST = 1000

const readCredit = readerOf({
  creator: cutTo(TEXT_MOST, isNotBlank),
  platform: oneOf(CLIP_PLATFORMS),
  channelUrl: cutTo(TEXT_MOST, isText),
})
const readPlace = readerOf({ url: cutTo(TEXT_MOST, isText), startS: isNotNegative, endS: isNumber })

/** The Clip of a Post, as the online service gives it back to the Computer that makes the Post. */
export const readClipDetails = resultReaderOf(
  {
    id: needs(isFolderName, 'The Clip has no usable id.'),
    createdAt: needs(isTime, 'The Clip has no usable createdAt.'),
    credit: needs(by(readCredit), 'The Clip has no usable credit.'),
    /** The stream, and the moment's place in it in seconds. */
    source: needs(by(readSource), 'The Clip has no usable source.'),
    durationS: needs(isPositive, 'The Clip has no usable durationS.'),
    game: needs(cutTo(TEXT_MOST, isText), 'The Clip has no usable game.'),
    kind: needs(oneOf(CLIP_KINDS), 'The Clip has no usable kind.'),
    score: needs(isClipScore, 'The Clip has no usable score.'),
    /** Why Snipwell picked it. */
    reason: needs(cutTo(TEXT_MOST, isString), 'The Clip has no usable reason.'),
    /** What the title could begin with. */
    hook: needs(cutTo(TEXT_MOST, isString), 'The Clip has no usable hook.'),
    /** The Creator's face camera in the picture. */
    facecam: needs(by(readFacecam), 'The Clip has no usable facecam.'),
  },
  'The Clip is not an object.',
)

function isFolderName(value: unknown): value is string {
  return typeof value === 'string' && isClipFolderName(value)
}

function readSource(value: unknown): Read<typeof readPlace> | undefined {
  const source = readPlace(value)
  return source && source.endS > source.startS ? source : undefined
}

function readFacecam(value: unknown): ClipBox | null | undefined {
  return isAbsent(value) ? null : readClipBox(value)
}
