import { READING_MAX_SECONDS } from '../../checks/reference/reading-measures.ts'
import type { ReferenceReading } from '../../checks/reference/reference-reading.ts'
import { t } from '../../core/words.ts'
import type { ExampleId } from '../../recipes/examples.ts'
import { POST_FONTS } from '../../text-style/post-fonts.ts'
import { DEFAULT_TEXT_STYLE, type TextStyle } from '../../text-style/text-style.ts'
import { type CardLook, startingLook } from '../card-look.ts'
import type { FitStart } from '../fit/fit-test.ts'

/** For `t`. */
export const READING_TRY_AGAIN = 'Vellora could not look at the video you like just now. Press Try again.'

export type ReadingFailure = 'no_picture' | 'too_long' | 'unreadable'

/** What a proposal card has of a video that the Member likes. */
export type ReadingOnCard = {
  readonly reading?: ReferenceReading
  /** How many AI steps the reading took. */
  readonly readingAiSteps?: number
  readonly look?: CardLook
}

type CardToRead = ReadingOnCard & {
  readonly example: ExampleId
  readonly start?: FitStart
  readonly recipeFrom?: object
  readonly copyOf?: object
}

/** A proposal card with the style of the liked video. A copied Recipe has a style already. */
export function cardWithReading<Card extends CardToRead>(
  card: Card,
  { reading, aiSteps }: { readonly reading: ReferenceReading; readonly aiSteps: number },
): Card {
  if (card.recipeFrom ?? card.copyOf) return card
  const look = card.look ?? startingLook(card)
  return { ...card, reading, readingAiSteps: aiSteps, ...(look && { look }) }
}

/** The fonts and animations of a Pipeline whose Posts look like the liked video. */
export function textStyleFromReading({ looked }: Pick<ReferenceReading, 'looked'>): TextStyle {
  const { words, colours } = looked
  const style = { ...DEFAULT_TEXT_STYLE, colour: colours[0] ?? null }
  if (words === 'none') return style
  const { font, size, look } = words
  return { ...style, font: POST_FONTS.find(({ category }) => category === font)?.id ?? null, size, look }
}

/** What the chat says of a video whose style could not be read. */
export function readingFailureLine(reason: ReadingFailure): string {
  return `${failureWords(reason)} ${t('Tell me in words how the Posts should look.')}`
}

function failureWords(reason: ReadingFailure): string {
  switch (reason) {
    case 'no_picture':
      return t('The video you like has no picture, so there is no style to take.')
    case 'too_long':
      return t('The video you like is longer than {minutes} minutes, so I did not read it.', {
        minutes: READING_MAX_SECONDS / 60,
      })
    case 'unreadable':
      return t('I could not open the video you like, so nothing was taken from it.')
  }
}
