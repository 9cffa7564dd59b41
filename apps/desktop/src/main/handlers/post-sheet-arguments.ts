import {
  fieldsOf,
  isBoolean,
  isPositive,
  isText,
  isWholeBetween,
  isWholePositive,
} from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { wholeBetween } from '@vellora/records/core/shape.ts'
import { isCostTool } from '@vellora/records/costs/cost-tools.ts'
import { cleanRedoNote } from '@vellora/records/making/redo/redo-note.ts'
import { readCaptionEdits, readCaptionSave } from '@vellora/records/post-sheet/changes/caption-save.ts'
import { readChannelEdits } from '@vellora/records/post-sheet/changes/channel-edits.ts'
import type {
  ExtraCost,
  MusicEdit,
  PicturesChange,
} from '@vellora/records/post-sheet/changes/post-changes.ts'
import { redoNoteText } from '@vellora/records/post-sheet/changes/redo-answers.ts'
import type { SeenPost } from '@vellora/records/post-sheet/changes/seen-post.ts'
import { NOTES_MOST } from '@vellora/records/post-sheet/version-checks.ts'
import { COVER_MOST_FRAMES } from '@vellora/records/posts/cover/cover-pick.ts'
import { readScheduleAt } from '@vellora/records/posts/schedule-time.ts'
import { readTiktokChoices } from '@vellora/records/posts/tiktok-choices.ts'
import type { OfPost, OfVersion } from '../../post-sheet/post-answers.ts'
import type { ApprovalChanges } from '../../post-sheet/post-sheet-source.ts'
import { argument, argumentBy, argumentByAll, postIdOf, refuse } from '../window-calls/arguments.ts'

const LIST_MOST = 20
const PICTURE_NUMBER_MOST = 999
const NOT_APPROVED = 'The Post was not approved.'
/** Five Checks, each with its notes. */
const NOTE_PLACE_MOST = 5 * NOTES_MOST

export const versionOf = argument(isWholePositive, 'That is not a Version of the Post.')
const trackOf = argument(isRecordId, "That is not a track of the Pipeline's Music Folder.")

export const channelIdsOf = argument(
  (value): value is string[] =>
    Array.isArray(value) && value.length <= LIST_MOST && Array.from(value).every(isRecordId),
  "Those are not Channels of Vellora's.",
)
export const ofFrame = argument(
  wholeBetween(1, COVER_MOST_FRAMES),
  "That is not a frame of the Post's video.",
)
export const notePlaceOf = argument(wholeBetween(0, NOTE_PLACE_MOST), "That is not a note of the Post's.")
export const wayOf = argument(
  value => value === 'pull_back' || value === 'delete',
  'Vellora did not say whether to pull the Post from the schedule or delete it.',
)

const captionEditsOf = argumentByAll(readCaptionEdits, NOT_APPROVED)
const timeAheadOf = argumentByAll(at => readScheduleAt(at, Date.now()), NOT_APPROVED)
export const captionSaveOf = argumentByAll(readCaptionSave, 'The caption was not saved.')
export const channelEditsOf = argumentBy(
  channels => readChannelEdits({ channels }),
  why => sentence('Vellora cannot save those changes: {problem}', { problem: { form: why } }),
)
export const tiktokChoicesOf = argumentBy(readTiktokChoices, why =>
  sentence('Vellora cannot save those TikTok choices: {problem}', { problem: { form: why } }),
)
export const orderAgainOf = (options: unknown) => ({ orderAgain: fieldsOf(options).orderAgain === true })
export const coverOf = bytesOf('That is not a picture Vellora can use as a cover.')
export const pictureOf = bytesOf('That is not a picture Vellora can add.')

export function seenOf(value: unknown): SeenPost {
  const { version, stamp, late } = fieldsOf(value)
  return {
    version: versionOf(version),
    stamp: isText(stamp) ? stamp : undefined,
    late: isBoolean(late) ? late : undefined,
  }
}

export function approvalChangesOf(value: unknown): ApprovalChanges {
  const { captions, publishAt, anyway } = fieldsOf(value)
  return {
    ...(captions !== undefined && { captions: captionEditsOf(captions) }),
    ...(publishAt !== undefined && { publishAt: timeAheadOf(publishAt) }),
    anyway: anyway === true,
  }
}

/** The checks of the arguments that name a Post, and one of its Versions. */
export const OF_POST = [postIdOf, postIdOf] as const
export const OF_VERSION = [...OF_POST, versionOf] as const

export function ofPost(page: unknown, post: unknown): OfPost {
  return [postIdOf(page), postIdOf(post)]
}

export function ofVersion(page: unknown, post: unknown, version: unknown): OfVersion {
  return [...ofPost(page, post), versionOf(version)]
}

export function redoNoteOf(typed: unknown): string {
  const note = cleanRedoNote(typed)
  return note.ok ? note.value : refuse(() => redoNoteText(note.rule))
}

export function extraCostOf(receipt: unknown): ExtraCost {
  const { tool, extra } = fieldsOf(receipt)
  return isCostTool(tool) && isPositive(extra)
    ? { tool, extra }
    : refuse('That is not an extra cost Vellora knows how to OK.')
}

function bytesOf(sentence: string) {
  return (picture: unknown): Uint8Array => {
    if (picture instanceof ArrayBuffer) return new Uint8Array(picture)
    return picture instanceof Uint8Array ? picture : refuse(sentence)
  }
}

export function picturesChangeOf(change: unknown): PicturesChange {
  const was = numbersOf(fieldsOf(change).was)
  const now = numbersOf(fieldsOf(change).now)
  return was && now ? { was, now } : refuse('Those are not pictures of the Post.')
}

export function musicEditOf(edit: unknown): MusicEdit {
  const { action, assetId, version } = fieldsOf(edit)
  if (action === 'remove' || action === 'add') return { action }
  if (action === 'change') return { action, assetId: trackOf(assetId), version: versionOf(version) }
  return refuse("Vellora does not know what to do with the Post's music.")
}

function numbersOf(value: unknown): readonly number[] | undefined {
  if (!Array.isArray(value) || value.length > LIST_MOST) return undefined
  return Array.from(value).every(number => isWholeBetween(number, 1, PICTURE_NUMBER_MOST)) ? value : undefined
}
