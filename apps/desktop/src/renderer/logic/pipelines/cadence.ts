import type { Platform } from '@vellora/records/channels/channel.ts'
import { clockInZone } from '@vellora/records/core/calendar-days.ts'
import { joinedWithAnd } from '@vellora/records/core/joined-words.ts'
import { ordinalWords, t } from '@vellora/records/core/words.ts'
import {
  type Cadence,
  type CadenceRow,
  type ChannelTime,
  WEEKDAYS,
  type Weekday,
  weekdaysListed,
} from '@vellora/records/pipelines/cadence/cadence.ts'
import { SLOTS_KEPT_FILLED } from '@vellora/records/pipelines/cadence/slot-fill.ts'
import { type ChannelSlot, nextChannelSlots } from '@vellora/records/pipelines/cadence/slots.ts'
import { type PipelinePost, WEEKDAY_NAMES } from '@vellora/records/pipelines/pipelines-list.ts'
import { channelLabel } from '@vellora/records/posts/post-channels.ts'
import { homeSlotParts } from '@vellora/records/posts/slot-label.ts'
import { zoneName } from '../dates.ts'
import { goesOutAt, leavesSlotEmpty, outOfSlotWords, postInSlot } from './posts-in-slots.ts'

export type CadenceChannel = { readonly id: string; readonly platform: Platform; readonly name: string }

/** A field that is left out stays as it is; `null` clears it. */
export type ChannelTimeChange = Pick<ChannelTime, 'channelId'> & Partial<ChannelTime>

export type PlannedSlotRow = {
  readonly at: string
  readonly day: string
  readonly time: string
  readonly isEmpty: boolean
  /** What became of the Post that does not go out in it. */
  readonly remark: string | undefined
  /** Its Post has other times than the Cadence has for it now. */
  readonly hasOwnTimes: boolean
  readonly channels: readonly {
    readonly channelId: string
    readonly platform: Platform
    readonly label: string
    /** On the clock of the Channel's own zone. */
    readonly time: string
    /** The Channel's zone when it is not the Page's, and its day when it is another. */
    readonly note: string | null
  }[]
}

type PlannedCadence = {
  readonly pageTimeZone: string
  readonly posts?: readonly PipelinePost[]
  /** It is not saved yet, so that its times are not those of the Posts. */
  readonly isEdited?: boolean
  readonly channels: readonly CadenceChannel[]
  readonly cadence: Cadence
  readonly endsOn: string | null
}

const SHORTEST_RANGE = 3

export function withChannelTime(row: CadenceRow, change: ChannelTimeChange): CadenceRow {
  const place = row.channelTimes.findIndex(({ channelId }) => channelId === change.channelId)
  const current = row.channelTimes[place]
  const { channelId, time = current?.time ?? null, timeZone = current?.timeZone ?? null } = change
  const kept = time === null && timeZone === null ? [] : [{ channelId, time, timeZone }]
  const channelTimes = current
    ? row.channelTimes.toSpliced(place, 1, ...kept)
    : [...row.channelTimes, ...kept]
  return { ...row, channelTimes }
}

export function toggleCadenceDay(row: CadenceRow, day: Weekday | number): CadenceRow {
  if (row.period === 'week' && typeof day === 'string') {
    return { ...row, days: WEEKDAYS.filter(each => row.days.includes(each) !== (each === day)) }
  }
  if (row.period === 'month' && typeof day === 'number') {
    const days = row.days.includes(day) ? row.days.filter(each => each !== day) : [...row.days, day]
    return { ...row, days: days.toSorted(ascending) }
  }
  return row
}

/** The next Slots. One that has a Post says when that goes out, since a new Cadence leaves it its times. */
export function plannedSlotRows(
  { channels, posts = [], isEdited = false, ...plan }: PlannedCadence,
  now: number,
): PlannedSlotRow[] {
  const channelIds = channels.map(({ id }) => id)
  return nextChannelSlots({ ...plan, channelIds }, now + 1, SLOTS_KEPT_FILLED).map(slot => {
    const post = postInSlot(posts, slot.at)
    const isEmpty = post !== undefined && leavesSlotEmpty(post)
    // An older service doesn't say the Channels' own times.
    const own = post?.channelTimes && !isEmpty && !isEdited ? postTimes(post, slot) : undefined
    const times = own ?? slot
    const remark = post && (isEmpty || own) ? outOfSlotWords(post, slot.at) : undefined
    const shownDay = clockInZone(times.at, plan.pageTimeZone).day
    return {
      at: slot.at,
      ...homeSlotParts(times.at, now, plan.pageTimeZone),
      isEmpty,
      remark,
      hasOwnTimes:
        !remark && own?.channels.some(({ channelId, at }) => at !== timeIn(slot, channelId)) === true,
      channels: (isEmpty ? [] : times.channels).flatMap(({ channelId, at, timeZone }) => {
        const channel = channels.find(({ id }) => id === channelId)
        if (!channel) return []
        const { day, time } = clockInZone(at, timeZone)
        const notes = [
          day !== shownDay && homeSlotParts(at, now, timeZone).day,
          timeZone !== plan.pageTimeZone && zoneName(timeZone),
        ]
        return {
          channelId,
          platform: channel.platform,
          label: labelAmong(channel, channels),
          time,
          note: notes.filter(Boolean).join(' · ') || null,
        }
      }),
    }
  })
}

function postTimes(post: PipelinePost, { channels }: ChannelSlot): Pick<ChannelSlot, 'at' | 'channels'> {
  const { slotAt, publishAt = slotAt, channelIds, channelTimes = [] } = post
  const ticked = channels.filter(({ channelId }) => channelIds?.includes(channelId) ?? true)
  const timeOn = (id: string) => channelTimes.find(({ channelId }) => channelId === id)?.at ?? publishAt
  return {
    at: goesOutAt(post),
    channels: ticked.map(channel => ({ ...channel, at: timeOn(channel.channelId) })),
  }
}

function timeIn({ channels }: ChannelSlot, id: string): string | undefined {
  return channels.find(({ channelId }) => channelId === id)?.at
}

export function cadenceRowWords(row: CadenceRow): string {
  const time = row.time || t('no time yet')
  if (row.period === 'day' || (row.period === 'week' && row.days.length === WEEKDAYS.length)) {
    return t('Every day at {time}', { time })
  }
  if (row.days.length === 0) return t('No days picked yet, at {time}', { time })
  if (row.period === 'week') {
    const names = weekdaysListed()
      .filter(day => row.days.includes(day))
      .map(weekdayName)
    return t('{names} at {time}', { names: names.join(', '), time })
  }
  const days = row.days.toSorted(ascending).map(ordinalWords)
  const last = days.pop() ?? ''
  return days.length === 0
    ? t('The {name} at {time}', { name: last, time })
    : t('The {days} and {last} at {time}', { days: days.join(', '), last, time })
}

export function rowDaysWords(row: CadenceRow): string | null {
  if (row.period === 'month') {
    const days = row.days.map(ordinalWords)
    const last = days.pop()
    if (last === undefined) return null
    return days.length === 0
      ? t('the {listed}', { listed: last })
      : t('the {days} and {last}', { days: days.join(', '), last })
  }
  const runs = weekdayRuns(row.period === 'day' ? WEEKDAYS : row.days)
  if (runs.length === 0) return null
  if (runs[0]?.length === WEEKDAYS.length) return t('every day')
  return joinedWithAnd(
    runs.flatMap(names =>
      names.length < SHORTEST_RANGE
        ? names
        : t('{first} to {last}', { first: names[0] ?? '', last: names.at(-1) ?? '' }),
    ),
  )
}

/** Which Channels post at the row's time, and which at their own. */
export function rowChannelsLine(row: CadenceRow, channels: readonly CadenceChannel[]): string {
  if (channels.length === 0) return t('The Pipeline posts to no Channel yet')
  const own = channels.flatMap(channel => {
    const entry = row.channelTimes.find(({ channelId }) => channelId === channel.id)
    if (!entry) return []
    const clock = t('{names} at {time}', {
      names: labelAmong(channel, channels),
      time: (entry.time ?? row.time) || t('no time yet'),
    })
    return entry.timeZone ? `${clock} (${zoneName(entry.timeZone)})` : clock
  })
  if (own.length === 0) return t('Every Channel posts at this time')
  return [...own, ...(own.length < channels.length ? [t('the others at this time')] : [])].join(', ')
}

export function labelAmong(channel: CadenceChannel, channels: readonly CadenceChannel[]): string {
  const withChannelId = (each: CadenceChannel) => ({ ...each, channelId: each.id })
  return channelLabel(withChannelId(channel), channels.map(withChannelId))
}

export function weekdayName(day: Weekday): string {
  return t(WEEKDAY_NAMES[day])
}

/** The names of the days, cut where the drawn week has a gap. */
function weekdayRuns(days: readonly Weekday[]): string[][] {
  const runs: string[][] = [[]]
  for (const day of weekdaysListed()) {
    if (days.includes(day)) runs.at(-1)?.push(weekdayName(day))
    else runs.push([])
  }
  return runs.filter(run => run.length > 0)
}

function ascending(one: number, other: number): number {
  return one - other
}
