import { clockInZone, dayInZone } from '@vellora/records/core/calendar-days.ts'
import { joinedWithAnd } from '@vellora/records/core/joined-words.ts'
import { t } from '@vellora/records/core/words.ts'
import { channelLabel, loginEnded, type PostChannel } from '@vellora/records/posts/post-channels.ts'
import { postPlaces } from '@vellora/records/posts/post-places.ts'
import {
  channelPublishingTime,
  namedTime,
  type PostTimes,
  publishingTime,
} from '@vellora/records/posts/publishing-time.ts'
import { slotInSentence } from '@vellora/records/posts/slot-label.ts'

type TimedPlace = { readonly label: string; readonly at: string }

export type GoesOutTimes = {
  /** The Post's time, or the first one where nothing goes out at that. */
  readonly at: string
  /** How many places it goes out on, at whatever time. */
  readonly reached: number
  /** Those that go out at another time, as in "X at 18:30 and Facebook tomorrow 09:00". */
  readonly others: string
}

type TickedPlaces = {
  readonly channels: readonly PostChannel[]
  readonly stories?: readonly PostChannel[] | undefined
}

/** When a Post goes out on the places it reaches, Stories too, of which each Channel may have a time of its own. */
export function goesOutTimes(post: TickedPlaces, postTime: string, now: number, zone: string): GoesOutTimes {
  return timesTogether(timedPlaces(post, postTime), postTime, now, zone)
}

export function timesTogether(
  places: readonly TimedPlace[],
  postTime: string,
  now: number,
  zone: string,
): GoesOutTimes {
  const at = namedTime(
    postTime,
    places.map(place => place.at),
  )
  return { at, reached: places.length, others: timesApart(places, at, now, zone) }
}

/** The places that do not go out at a Post's time, in words; empty when there is none. */
export function ownTimesWords(post: TickedPlaces, postTime: string, now: number, zone: string): string {
  return timesApart(timedPlaces(post, postTime), postTime, now, zone)
}

/** The places that go out on another day than the Slot's, with their times; empty when there is none. */
export function otherDayWords(post: TickedPlaces & PostTimes, now: number, zone: string): string {
  const slotDay = dayInZone(post.slotAt, zone)
  const moved = timedPlaces(post, publishingTime(post)).filter(({ at }) => dayInZone(at, zone) !== slotDay)
  return timesApart(moved, post.slotAt, now, zone)
}

function timedPlaces(post: TickedPlaces, postTime: string): readonly TimedPlace[] {
  // Where it is out, a login that ended since changes nothing.
  const reached = postPlaces(post).filter(
    place => place.included && (place.state === 'published' || !loginEnded(place)),
  )
  return reached.map(place => ({
    label: channelLabel(place, post.channels),
    at: channelPublishingTime(place, postTime),
  }))
}

/** The day is left out where it is that of `at`. */
function timesApart(places: readonly TimedPlace[], at: string, now: number, zone: string): string {
  const apart = places
    .filter(place => !isSameTime(place.at, at))
    .toSorted((one, other) => inTimeOrder(one.at, other.at))
  const words = [...Map.groupBy(apart, place => Date.parse(place.at))].map(([moment, timed]) => {
    const label = joinedWithAnd(timed.map(place => place.label))
    const own = new Date(moment).toISOString()
    return dayInZone(own, zone) === dayInZone(at, zone)
      ? t('{label} at {time}', { label, time: clockInZone(own, zone).time })
      : `${label} ${slotInSentence(own, now, zone)}`
  })
  return joinedWithAnd(words)
}

function isSameTime(one: string, other: string): boolean {
  return Date.parse(one) === Date.parse(other)
}

function inTimeOrder(one: string, other: string): number {
  return Date.parse(one) - Date.parse(other)
}
