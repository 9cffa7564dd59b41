import { entryAccess } from '../actions/action-list.ts'
import { PLATFORMS, type Platform } from '../channels/channel.ts'
import { readIsoTime } from '../core/calendar-days.ts'
import {
  checkedValue,
  fieldsOf,
  isOneOf,
  isRecord,
  isText,
  type ReadResult,
  readEach,
  unreadable,
} from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { accessAtLeast } from '../people/page.ts'
import { BEFORE_APPROVAL_STATES, isPostState, type PostState } from '../posts/post-states.ts'

export const MOVE_POST_ACCESS = entryAccess('move_post')
export const MOVE_INTO_THE_PAST = "Posts can't move into the past."

const STAYS_TEXTS: Readonly<Partial<Record<PostState, string>>> = {
  published: 'This Post has gone out already, so it stays where it is.',
  failed: 'This Post could not go out, so it stays where it is.',
  expired: "This Post's time ran out, so it stays where it is.",
}

const CLIP_WAITS =
  "A Clip takes its Pipeline's next free Slot once it is approved. After that it can be moved."

export type PostMoveRefusal = 'viewer' | 'state'

/** A Post's time and its Channels' own, as they stood before a move. */
export type PostTiming = {
  readonly publishAt: string | null
  readonly channels: readonly { readonly channelId: string; readonly publishAt: string | null }[]
}

export type PostMove =
  | { readonly kind: 'move'; readonly at: string; readonly platform: Platform | null }
  | { readonly kind: 'restore'; readonly timing: PostTiming }

export function postMoveRefusal(
  { state, isClip = false }: { readonly state: PostState; readonly isClip?: boolean },
  access: unknown,
): PostMoveRefusal | null {
  if (!accessAtLeast(access, MOVE_POST_ACCESS)) return 'viewer'
  const stays = STAYS_TEXTS[state] !== undefined || (isClip && BEFORE_APPROVAL_STATES.includes(state))
  return stays ? 'state' : null
}

export function postMoveRefusalText(refusal: PostMoveRefusal, state: PostState | null): string {
  if (refusal === 'viewer') return t('Only an Editor or a Manager of the Page can move its Posts.')
  // Of the Posts in these states, only a Clip is refused.
  if (state && BEFORE_APPROVAL_STATES.includes(state)) return t(CLIP_WAITS)
  return t((state && STAYS_TEXTS[state]) ?? 'Published, failed and expired Posts stay where they are.')
}

/** Where a Post stands that the online service does not move; `undefined` for another answer. */
export function readPostMoveRefused(body: unknown): { readonly state: PostState | null } | undefined {
  const { error, state } = fieldsOf(body)
  return error === 'not_movable' ? { state: isPostState(state) ? state : null } : undefined
}

export function readPostTiming(value: unknown): ReadResult<PostTiming> {
  if (!isRecord(value) || !Array.isArray(value.channels)) {
    return unreadable(t("The times are a Post's time and a time for each of its Channels."))
  }
  const publishAt = timeOrNull(value.publishAt)
  const channels = readEach(value.channels, readChannelTiming, place =>
    t('Channel {number} has no id, or its time is not a time or null.', { number: place }),
  )
  const ids = new Set(channels.values.map(({ channelId }) => channelId))
  const problems = [
    ...(publishAt === undefined
      ? [t("The Post's time is not a time (an ISO 8601 time in UTC) or null.")]
      : []),
    ...channels.problems,
    ...(ids.size < channels.values.length ? [t('A Channel is listed twice.')] : []),
  ]
  return publishAt === undefined || problems.length > 0
    ? { ok: false, problems }
    : { ok: true, value: { publishAt, channels: channels.values } }
}

/** Holds a typed move to its form: to a time, whole or on one platform, or back to times from before. */
export function checkPostMove(typed: unknown): ReadResult<PostMove> {
  if (!isRecord(typed)) {
    return unreadable(t('Say which time to move the Post to, or which times to put back.'))
  }
  if (typed.restore !== undefined) {
    const timing = readPostTiming(typed.restore)
    return timing.ok ? { ok: true, value: { kind: 'restore', timing: timing.value } } : timing
  }
  const at = timeOrNull(typed.at)
  const platform = typed.platform ?? null
  const isPlatform = platform === null || isOneOf(PLATFORMS, platform)
  return checkedValue(isText(at) && isPlatform ? { kind: 'move', at, platform } : undefined, [
    !isText(at) && t('The time to move the Post to is not a time (an ISO 8601 time in UTC).'),
    !isPlatform && t('The platform to move is not one Vellora posts to.'),
  ])
}

function readChannelTiming(row: unknown): PostTiming['channels'][number] | undefined {
  const { channelId, publishAt } = fieldsOf(row)
  const time = timeOrNull(publishAt)
  return isText(channelId) && time !== undefined ? { channelId, publishAt: time } : undefined
}

/** A time in the one form in which it is kept; `undefined` for what is neither a time nor null. */
function timeOrNull(value: unknown): string | null | undefined {
  if (value === null) return null
  const moment = readIsoTime(value)
  return moment === undefined ? undefined : new Date(moment).toISOString()
}
