import { fieldsOf, isOneOf } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import type { ExampleId } from '../recipes/examples.ts'
import type { FitStart } from './fit/fit-test.ts'

export const LOOK_PICKS = ['video', 'recipe'] as const
export type LookPick = (typeof LOOK_PICKS)[number]

/** How the Posts of a proposed Pipeline will look. */
export type CardLook = { readonly pick: LookPick }

type CardWithLook = { readonly look?: CardLook }
type Likeness = { readonly colours: boolean; readonly letters: boolean }

const COLOURS: Likeness = { colours: true, letters: false }
const LETTERS: Likeness = { colours: false, letters: true }
const BOTH: Likeness = { colours: true, letters: true }

/** What the Posts of each Example can take from a video that the Member likes. */
export const LIKENESSES: Readonly<Record<ExampleId, Likeness | undefined>> = {
  storybook: COLOURS,
  lyric_motion: LETTERS,
  motion_promo: BOTH,
  quote_picture: COLOURS,
  swipe_pictures: COLOURS,
  story: COLOURS,
  kinetic: BOTH,
  launch_film: COLOURS,
  talking: undefined,
  footage_line: LETTERS,
}

/** The two looks that a card offers. */
export function lookChoices(
  example: ExampleId,
): readonly { readonly id: LookPick; readonly label: string; readonly small: string }[] {
  const { letters = false } = LIKENESSES[example] ?? {}
  return [
    {
      id: 'video',
      label: t('Like the video'),
      small: letters ? t('Its colours and the nearest font') : t('Its colours'),
    },
    {
      id: 'recipe',
      label: t("Vellora's own"),
      small: t('The colours and font this kind of Post comes with'),
    },
  ]
}

/** A Recipe that is built fresh is composed after the video, and has no look to choose. */
export function startingLook({
  example,
  start,
}: {
  readonly example: ExampleId
  readonly start?: FitStart
}): CardLook | undefined {
  return LIKENESSES[example] && start !== 'built_fresh' ? { pick: 'video' } : undefined
}

export function readCardLook(value: unknown): CardLook | undefined {
  const pick = readLookPick(fieldsOf(value).pick)
  return pick && { pick }
}

/** Older cards offered the Page's Brand, which their Posts then had nothing of. */
export function readLookPick(pick: unknown): LookPick | undefined {
  if (pick === 'brand') return 'recipe'
  return isOneOf(LOOK_PICKS, pick) ? pick : undefined
}

/** The look that a card is accepted with: the one chosen, else the one that it has. */
export function lookOf({ look }: CardWithLook, chosen?: unknown): LookPick | undefined {
  return look && isOneOf(LOOK_PICKS, chosen) ? chosen : look?.pick
}
