import type { CalendarEntry, CalendarPost } from '@vellora/records/calendar/calendar.ts'
import {
  MOVE_POST_ACCESS,
  type PostMoveRefusal,
  postMoveRefusal,
} from '@vellora/records/calendar/calendar-drag.ts'
import { type Platform, platformName } from '@vellora/records/channels/channel.ts'
import { addDays, clockInZone, daysBetweenInZone } from '@vellora/records/core/calendar-days.ts'
import { t } from '@vellora/records/core/words.ts'
import { accessAtLeast } from '@vellora/records/people/page.ts'
import { instantOnClock } from '@vellora/records/pipelines/cadence/slots.ts'
import { publishingTime } from '@vellora/records/posts/publishing-time.ts'
import { homeSlotLabel } from '@vellora/records/posts/slot-label.ts'
import type { PlacedEntry } from './calendar.ts'
import { timesTogether } from './posts/goes-out-words.ts'
import { clockText } from './time-grid.ts'

/** A null platform moves the whole Post. */
export type CalendarMove = {
  readonly at: string
  readonly platform: Platform | null
  /** It fills an open Slot of its Pipeline. */
  readonly fillsSlot?: true
  /** Its Pipeline has another Post at that minute. */
  readonly joinsPost?: boolean
}

export type CalendarDrop =
  { readonly kind: 'column' | 'nothing' | 'past' } | { readonly kind: 'move'; readonly move: CalendarMove }

/** `column` is set only in the Day view, whose columns keep their Posts. */
export type DragSource = {
  readonly placed: PlacedEntry
  readonly column?: string
  readonly platform?: Platform | null
}
export type DropTarget = {
  readonly day: string
  readonly hour?: number
  readonly column?: string
  /** The time of the open Slot on whose tile it is. */
  readonly slot?: string
}

/** `openSlots` are the times of its Pipeline's. On the tile of one the Post takes that time, else it keeps its own. */
export function calendarDropDecision(
  { placed, column, platform }: DragSource,
  target: DropTarget,
  now: number,
  timeZone: string,
  openSlots: readonly string[] = [],
): CalendarDrop {
  if (column && target.column && column !== target.column) return { kind: 'column' }
  const alone = platform && placed.entry.platforms.length > 1 ? platform : null
  const minutes = target.hour === undefined ? placed.minutes : target.hour * 60 + (placed.minutes % 60)
  const slot = alone === null ? openSlots.find(open => open === target.slot) : undefined
  if (!slot && target.day === placed.day && minutes === placed.minutes) return { kind: 'nothing' }
  const at = slot ?? instantOnClock(timeZone, target.day, clockText(minutes))
  if (Date.parse(at) < now) return { kind: 'past' }
  const fillsSlot = alone === null && openSlots.some(open => Date.parse(open) === Date.parse(at))
  return { kind: 'move', move: { at, platform: alone, ...(fillsSlot && { fillsSlot }) } }
}

/**
 * When a Channel publishes a Post that was moved as a whole. A time of its own stays the same on the clock, as many days
 * later as the Post, unless that has passed.
 */
export function channelTimeAfterMove(
  channelAt: string,
  move: { readonly from: string; readonly to: string },
  now: number,
  timeZone: string,
): string {
  if (Date.parse(channelAt) === Date.parse(move.from)) return move.to
  const { day, time } = clockInZone(channelAt, timeZone)
  const later = daysBetweenInZone(move.from, move.to, timeZone)
  const kept = instantOnClock(timeZone, addDays(day, later), time)
  return Date.parse(kept) < now ? move.to : kept
}

/** Whether another Post of an entry's Pipeline is to go out at that time. */
export function hasPostAt(posts: readonly CalendarPost[], entry: CalendarEntry, at: string): boolean {
  return posts.some(
    post =>
      post.id !== entry.postId &&
      post.pipelineId === entry.pipelineId &&
      Date.parse(publishingTime(post)) === Date.parse(at),
  )
}

export function movedPostWords(
  {
    title,
    state,
    platforms = [],
  }: Pick<CalendarEntry, 'title' | 'state'> & Partial<Pick<CalendarEntry, 'platforms'>>,
  { at, platform, fillsSlot, joinsPost }: CalendarMove,
  now: number,
  timeZone: string,
): string {
  const when = homeSlotLabel(at, now, timeZone)
  if (platform) {
    return t('{platformName} now publishes at {when}. Its other Channels keep their times.', {
      platformName: platformName(platform),
      when,
    })
  }
  const places = platforms.map(each => ({ label: platformName(each.platform), at: each.at }))
  const { others } = timesTogether(places, at, now, timeZone)
  const value = [
    others && t(' It goes out on {others}.', { others }),
    state === 'scheduled' && t(' It stays approved.'),
    joinsPost && t(' Another Post of the Pipeline has that time, too.'),
  ]
    .filter(Boolean)
    .join('')
  if (fillsSlot) {
    return t('Moved "{title}" to {when}, where it fills the open Slot.{more}', { title, when, more: value })
  }
  return t('Moved "{title}" to {when}. The Pipeline\'s Slots don\'t change.{more}', {
    title,
    when,
    more: value,
  })
}

export function entryMoveRefusal(
  { state, letGo }: CalendarEntry,
  access: unknown,
): PostMoveRefusal | 'slot' | null {
  return state === null ? 'slot' : postMoveRefusal({ state, isClip: letGo }, access)
}

export function calendarAccessNote(access: unknown): string | null {
  if (accessAtLeast(access, MOVE_POST_ACCESS)) return null
  return t('You can open Posts here. Only an Editor or a Manager can move them.')
}
