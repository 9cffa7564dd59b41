import { DEFAULT_TEXT_STYLE, type TextStyle } from '../text-style/text-style.ts'
import { LIKENESSES, type LookPick } from './card-look.ts'
import { coloursOfWords, wishesMet } from './card-wishes.ts'
import type { ProposalCard } from './proposal-card.ts'
import { textStyleFromReading } from './reference/reading-card.ts'

/** What an accepted card sets of its Pipeline's look. */
export type PlannedLook = {
  readonly letters?: TextStyle
  readonly colours?: readonly string[]
  readonly addMusic?: false
}

/** Colours that were asked for go before those of a liked video. What is built fresh was composed in them. */
export function plannedLook(card: ProposalCard, pick: LookPick | undefined): PlannedLook {
  const { example, reading, start, format } = card
  const takes = start === 'built_fresh' ? undefined : LIKENESSES[example]
  const looked = pick === 'video' ? reading?.looked : undefined
  const { colours: own, noMusic } = wishesMet(card)
  // All that were asked for: another ground may bring out those that are not seen on this one.
  const colours = (own && card.colours) ?? looked?.colours
  const letters = looked && textStyleFromReading({ looked: { ...looked, ...(colours && { colours }) } })
  const [inOwn] = coloursOfWords(card)
  return {
    ...(takes?.letters && letters && { letters }),
    // An outline keeps letters of any colour readable over footage.
    ...(takes?.letters &&
      inOwn && { letters: { ...DEFAULT_TEXT_STYLE, ...letters, colour: inOwn, look: 'outline' } }),
    ...(takes?.colours && colours && { colours }),
    ...(noMusic && format === 'picture' && { addMusic: false }),
  }
}
