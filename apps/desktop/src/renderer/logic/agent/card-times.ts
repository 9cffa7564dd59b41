import type { GoesOutShown } from '@vellora/records/agent/changes/goes-out-shown.ts'
import { clockInZone } from '@vellora/records/core/calendar-days.ts'
import { t } from '@vellora/records/core/words.ts'
import { slotInSentence } from '@vellora/records/posts/slot-label.ts'
import { zoneName } from '../dates.ts'
import type { ChangeCardWords } from './change-cards.ts'

/** The zone of this Computer's clock, by which every screen goes, and that of the Page's, where it is known. */
export type CardZones = { readonly here: string; readonly page?: string }

/** The places of a Post's card, each with its own time if it has one. */
export function placesWords(
  { goesTo, ownTimes = [] }: GoesOutShown,
  now: number,
  zones: CardZones,
): ChangeCardWords['goesTo'] {
  return goesTo.map((place, index) => {
    const at = ownTimes[index]
    return { place, ...(at && { when: cardTime(at, now, zones) }) }
  })
}

/** A time inside a card's sentence. Where the Page's clock shows another one, it says both. */
export function cardTime(at: string, now: number, { here, page = here }: CardZones): string {
  const time = slotInSentence(at, now, here)
  const [own, pages] = [here, page].map(zone => clockInZone(at, zone))
  if (!own || !pages || (own.day === pages.day && own.time === pages.time)) return time
  return t('{time} your time ({pageTime} in {city})', {
    time,
    pageTime: own.day === pages.day ? pages.time : slotInSentence(at, now, page),
    city: zoneName(page),
  })
}
