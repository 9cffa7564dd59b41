import { PLATFORMS, type Platform } from '../../channels/channel.ts'
import { areStrings, fieldsOf, isOneOf, isTimeOrNull } from '../../core/parsed.ts'
import { normalizeTimeZone } from '../../people/page.ts'
import type { PostSheet } from '../../post-sheet/post-sheet.ts'
import { goesOutTo, reachedPlaces } from '../../posts/post-places.ts'
import { channelPublishingTime, publishingTime } from '../../posts/publishing-time.ts'
import { NAME_MAX } from './agent-change-frame.ts'

const GOES_TO_MAX = 50

/** Where a card's Post goes out, and by which clock the card speaks. */
export type GoesOutShown = {
  /** A line for each Channel and each Story. */
  readonly goesTo: readonly string[]
  readonly platforms: readonly Platform[]
  /** The own time of each place in `goesTo`; null for one that goes out at the time the card names. */
  readonly ownTimes?: readonly (string | null)[]
  /** The zone of the Page's clock. */
  readonly timeZone?: string
}

export const GOES_OUT_FIELDS = ['goesTo', 'platforms', 'ownTimes', 'timeZone'] as const

type SheetPlaces = Pick<PostSheet, 'slotAt' | 'publishAt' | 'channels' | 'stories'>

/** `named` is the time that the card names for the Post as a whole. */
export function goesOutShown(
  sheet: SheetPlaces,
  timeZone: string,
  named = publishingTime(sheet),
): GoesOutShown {
  const postTime = publishingTime(sheet)
  const places = reachedPlaces(sheet)
  const ownTimes = places.map(place => {
    const at = channelPublishingTime(place, postTime)
    return Date.parse(at) === Date.parse(named) ? null : at
  })
  return {
    goesTo: goesOutTo(sheet),
    platforms: [...new Set(places.map(({ platform }) => platform))],
    ...(ownTimes.some(at => at !== null) && { ownTimes }),
    timeZone,
  }
}

export function readGoesOut(value: unknown): GoesOutShown | undefined {
  const { goesTo, platforms, ownTimes, timeZone } = fieldsOf(value)
  if (!areStrings(goesTo) || goesTo.length > GOES_TO_MAX || goesTo.some(line => line.length > NAME_MAX)) {
    return undefined
  }
  if (!arePlatforms(platforms)) return undefined
  const zone = normalizeTimeZone(timeZone)
  const times = Array.isArray(ownTimes) && ownTimes.length === goesTo.length ? Array.from(ownTimes) : []
  return {
    goesTo,
    platforms,
    ...(times.length > 0 && times.every(isTimeOrNull) && { ownTimes: times }),
    ...(zone !== undefined && { timeZone: zone }),
  }
}

export function arePlatforms(value: unknown): value is readonly Platform[] {
  return areStrings(value) && value.every(platform => isOneOf(PLATFORMS, platform))
}
