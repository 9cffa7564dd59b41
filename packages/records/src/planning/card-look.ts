import { fieldsOf, isOneOf } from '../core/parsed.ts'
import { t } from '../core/words.ts'

export const LOOK_PICKS = ['brand', 'video', 'recipe'] as const
export type LookPick = (typeof LOOK_PICKS)[number]

/** How the Posts of a proposed Pipeline will look. */
export type CardLook = {
  /** Whether the Page has a Brand of its own to choose. */
  readonly brand: boolean
  readonly pick: LookPick
}

type CardWithLook = { readonly look?: CardLook }

const LOOK_TEXTS: Readonly<Record<LookPick, { readonly label: string; readonly small: string }>> = {
  brand: { label: 'Your Brand', small: 'Your colours and fonts, as they are in your Brand folder' },
  video: { label: 'Like the video', small: 'Its colours and the nearest font' },
  recipe: { label: "Vellora's own", small: 'The colours and font this kind of Post comes with' },
}

/** The two looks that a card offers. */
export function lookChoices(
  brand: boolean,
): readonly { readonly id: LookPick; readonly label: string; readonly small: string }[] {
  return picksOffered(brand).map(id => ({
    id,
    label: t(LOOK_TEXTS[id].label),
    small: t(LOOK_TEXTS[id].small),
  }))
}

export function startingLook(brand: boolean): CardLook {
  return { brand, pick: brand ? 'brand' : 'video' }
}

export function readCardLook(value: unknown): CardLook | undefined {
  const { brand, pick } = fieldsOf(value)
  return typeof brand === 'boolean' && isOneOf(picksOffered(brand), pick) ? { brand, pick } : undefined
}

/** Whether a pick is one that this card offers. */
export function isLookPick({ look }: CardWithLook, pick: unknown): pick is LookPick {
  return look !== undefined && isOneOf(picksOffered(look.brand), pick)
}

/** The look that a card is accepted with: the one chosen, else the one that it has. */
export function lookOf(card: CardWithLook, chosen?: unknown): LookPick | undefined {
  return isLookPick(card, chosen) ? chosen : card.look?.pick
}

function picksOffered(brand: boolean): readonly LookPick[] {
  return brand ? ['brand', 'video'] : ['video', 'recipe']
}
