import { PLATFORMS, type Platform } from '../channels/channel.ts'
import { isOneOf, isRecord, isText, isWholePositive, type ReadResult, unreadable } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'
import {
  DEFAULT_PIPELINE_FORMAT,
  isPictureCount,
  isPipelineFormat,
  type PipelineFormat,
} from './pipeline-format.ts'
import { PICTURE_RATIOS } from './post-thumbnail.ts'

/** How many pictures a Post may have, and their shape. */
export type PicturesRange = {
  readonly ratio: (typeof PICTURE_RATIOS)[number]
  readonly min: number
  readonly max: number
}

export type SheetPictures = { readonly format: PipelineFormat; readonly pictures: PicturesRange | null }

/** The music of a Post of pictures. */
export type PostMusic = {
  readonly on: boolean
  readonly own: boolean
  readonly track: string | null
  /** The Version whose preview plays the track. */
  readonly previewVersion: number | null
  /** What becomes of the music on each platform. */
  readonly channels: readonly { readonly platform: Platform; readonly text: string }[]
  readonly canRemove: boolean
  readonly canChange: boolean
}

export type MusicAnswer = {
  readonly music: PostMusic
  readonly choices: readonly { readonly assetId: string; readonly name: string }[]
  /** The Version that is made again with the track. */
  readonly redo?: { readonly version: number }
}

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

export function readSheetMusic(value: unknown): PostMusic | null {
  if (!isRecord(value) || !Array.isArray(value.channels)) return null
  const { on, own, track, previewVersion, canRemove, canChange } = value
  const channels = Array.from(value.channels, readMusicLine).filter(line => line !== undefined)
  if (channels.length !== value.channels.length) return null
  if (track !== null && !isText(track)) return null
  if (previewVersion !== null && !isWholePositive(previewVersion)) return null
  if (typeof on !== 'boolean' || typeof own !== 'boolean') return null
  if (typeof canRemove !== 'boolean' || typeof canChange !== 'boolean') return null
  return { on, own, track, previewVersion, channels, canRemove, canChange }
}

/** A Post's music and the tracks to pick from. */
export function readMusicAnswer(body: unknown): MusicAnswer | null {
  if (!isRecord(body) || !Array.isArray(body.choices)) return null
  const music = readSheetMusic(body.music)
  const choices = Array.from(body.choices, readTrack).filter(track => track !== undefined)
  if (!music || choices.length !== body.choices.length) return null
  if (body.redo === undefined) return { music, choices }
  const version = isRecord(body.redo) ? body.redo.version : undefined
  return isWholePositive(version) ? { music, choices, redo: { version } } : null
}

function readRange(value: unknown): PicturesRange | undefined {
  if (!isRecord(value)) return undefined
  const { ratio, min, max } = value
  const isRange = isPictureCount(min) && isPictureCount(max) && min <= max
  return isRange && isOneOf(PICTURE_RATIOS, ratio) ? { ratio, min, max } : undefined
}

function readMusicLine(value: unknown): PostMusic['channels'][number] | undefined {
  if (!isRecord(value)) return undefined
  const { platform, text } = value
  return isOneOf(PLATFORMS, platform) && typeof text === 'string' ? { platform, text } : undefined
}

function readTrack(value: unknown): MusicAnswer['choices'][number] | undefined {
  if (!isRecord(value)) return undefined
  const { assetId, name } = value
  return isRecordId(assetId) && isText(name) ? { assetId, name } : undefined
}
