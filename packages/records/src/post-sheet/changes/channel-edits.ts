import { readIsoTime } from '../../core/calendar-days.ts'
import { isBoolean, isRecord, isText, type ReadResult, readList, unreadable } from '../../core/parsed.ts'
import { optional, type Read, readerOf } from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import { type Refusal, readRefusal } from '../../posts/post-refusal.ts'
import type { PostState } from '../../posts/post-states.ts'

export const CHANNEL_EDITS_MAX = 50

const CHANNEL_EDIT_REFUSALS = ['not_editable', 'channel_locked', 'none_left'] as const
export type ChannelEditRefusal = (typeof CHANNEL_EDIT_REFUSALS)[number]

const REFUSAL_TEXTS: Readonly<Record<ChannelEditRefusal, string>> = {
  not_editable: "This Post's Channels can't be changed now.",
  channel_locked:
    "A Channel of this Post is already going out or has been tried, so it can't be changed any more. Look at the Post again.",
  none_left: 'A Post goes to at least one Channel. Keep one ticked.',
}

/** Why a Post's Channels stay as they are, by the state it is in. */
const NOT_EDITABLE_TEXTS: Readonly<Partial<Record<PostState, string>>> = {
  published: "This Post is published, so its Channels can't be changed any more.",
  failed: "This Post Failed, so its Channels can't be changed. Retry the Channel that failed instead.",
  expired: "This Post Expired, so its Channels can't be changed.",
}

/** What changes on one Channel of a Post, this once. */
export type ChannelEdit = {
  readonly channelId: string
  readonly included?: boolean
  readonly publishAt?: string
  readonly trialReel?: boolean
}

/** A Channel of a Post after an edit. */
const readSavedChannel = readerOf({
  channelId: isText,
  included: isBoolean,
  /** Null when it goes out at the Post's time. */
  publishAt: isIsoTimeOrNull,
  trialReel: optional(isBoolean),
})
/** A Channel of a Post after an edit. */
export type SavedChannel = Read<typeof readSavedChannel>

export function readChannelEdits(body: unknown): ReadResult<readonly ChannelEdit[]> {
  if (!isRecord(body) || !Array.isArray(body.channels) || body.channels.length === 0) {
    return unreadable(t('Say which Channels to change.'))
  }
  if (body.channels.length > CHANNEL_EDITS_MAX) {
    return unreadable(t('Change at most {most} Channels at once.', { most: CHANNEL_EDITS_MAX }))
  }
  const problems: string[] = []
  const edits: ChannelEdit[] = []
  for (const [index, entry] of body.channels.entries()) {
    const edit = readEdit(entry, index + 1, problems)
    if (edit) edits.push(edit)
  }
  if (new Set(edits.map(({ channelId }) => channelId)).size < edits.length) {
    problems.push(t('A Channel is listed twice.'))
  }
  return problems.length > 0 ? { ok: false, problems } : { ok: true, value: edits }
}

export function channelEditRefusalText(refusal: ChannelEditRefusal, state: PostState | null): string {
  const known = refusal === 'not_editable' && state !== null ? NOT_EDITABLE_TEXTS[state] : undefined
  return t(known ?? REFUSAL_TEXTS[refusal])
}

export function readChannelEditRefused(body: unknown): Refusal<ChannelEditRefusal> | null {
  return readRefusal(body, CHANNEL_EDIT_REFUSALS)
}

export function readSavedChannels(body: unknown): ReadResult<readonly SavedChannel[]> {
  if (!isRecord(body) || !Array.isArray(body.channels)) {
    return unreadable(t("The online service's answer is not the Post's Channels."))
  }
  return readList(body.channels, readSavedChannel, value =>
    t('Channel {number} of the answer cannot be read.', { number: value }),
  )
}

function readEdit(value: unknown, number: number, problems: string[]): ChannelEdit | undefined {
  if (!isRecord(value) || !isText(value.channelId)) {
    problems.push(t('Channel {number} has no id.', { number }))
    return undefined
  }
  const { channelId, included, publishAt, trialReel } = value
  const moment = readIsoTime(publishAt)
  if (included !== undefined && typeof included !== 'boolean') {
    problems.push(t('Channel {number} is neither ticked nor unticked.', { number }))
  }
  if (trialReel !== undefined && typeof trialReel !== 'boolean') {
    problems.push(t("Channel {number}'s trial reel is neither ticked nor unticked.", { number }))
  }
  if (publishAt !== undefined && moment === undefined) {
    problems.push(t("Channel {number}'s time is not a time (an ISO 8601 time in UTC).", { number }))
  }
  if ([included, publishAt, trialReel].every(field => field === undefined)) {
    problems.push(t('Channel {number} has nothing to change.', { number }))
  }
  return {
    channelId,
    ...(typeof included === 'boolean' && { included }),
    ...(moment !== undefined && { publishAt: new Date(moment).toISOString() }),
    ...(typeof trialReel === 'boolean' && { trialReel }),
  }
}

function isIsoTimeOrNull(value: unknown): value is string | null {
  return value === null || readIsoTime(value) !== undefined
}
