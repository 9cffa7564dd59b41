import { PLATFORMS } from '../channels/channel.ts'
import {
  isBoolean,
  isRecord,
  isString,
  isText,
  isWholePositive,
  type ReadResult,
  unreadable,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { by, ifGiven, oneOf, orNull, type Read, readerOf, wholeListOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import {
  DEFAULT_PIPELINE_FORMAT,
  isPictureCount,
  isPipelineFormat,
  type PipelineFormat,
} from './pipeline-format.ts'
import { PICTURE_RATIOS } from './post-thumbnail.ts'

/** How many pictures a Post may have, and their shape. */
const readRangeFields = readerOf({ ratio: oneOf(PICTURE_RATIOS), min: isPictureCount, max: isPictureCount })
export type PicturesRange = Read<typeof readRangeFields>

export type SheetPictures = { readonly format: PipelineFormat; readonly pictures: PicturesRange | null }

/** Stands in place of the track on a platform that had it. */
export const SILENCED_BY_CHANGE = 'No music, since the pictures were changed after it was added'

/** The music of a Post of pictures. */
export const readSheetMusic = readerOf({
  on: isBoolean,
  own: isBoolean,
  track: orNull(isText),
  /** The Version whose preview plays the track. */
  previewVersion: orNull(isWholePositive),
  /** What becomes of the music on each platform. */
  channels: wholeListOf(readerOf({ platform: oneOf(PLATFORMS), text: isString })),
  canRemove: isBoolean,
  canChange: isBoolean,
})
export type PostMusic = Read<typeof readSheetMusic>

/** A Post's music and the tracks to pick from. */
export const readMusicAnswer = readerOf({
  music: by(readSheetMusic),
  choices: wholeListOf(readerOf({ assetId: isRecordId, name: isText })),
  /** The Version that is made again with the track. */
  redo: ifGiven(by(readerOf({ version: isWholePositive }))),
})
export type MusicAnswer = Read<typeof readMusicAnswer>

/** The Format and pictures range of a Post sheet's answer; one without a Format is a Reel. */
export function readSheetPictures(body: unknown): ReadResult<SheetPictures> {
  if (!isRecord(body) || body.format === undefined) {
    return { ok: true, value: { format: DEFAULT_PIPELINE_FORMAT, pictures: null } }
  }
  const { format } = body
  if (!isPipelineFormat(format)) return unreadable(t('The Post is of a Format this app does not know.'))
  if (body.pictures === undefined || body.pictures === null) {
    return { ok: true, value: { format, pictures: null } }
  }
  const pictures = readRange(body.pictures)
  return pictures
    ? { ok: true, value: { format, pictures } }
    : unreadable(t("The Post's range of pictures is one this app cannot read."))
}

function readRange(value: unknown): PicturesRange | undefined {
  const range = readRangeFields(value)
  return range && range.min <= range.max ? range : undefined
}
