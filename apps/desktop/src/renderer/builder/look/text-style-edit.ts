import { RECIPE_FONTS, RECIPE_LOOKS } from '@vellora/records/compositions/drawn-text-style.ts'
import { TEXT_BOX_KEYS, type TextBox } from '@vellora/records/text-style/text-place.ts'
import {
  type DrawnTextKind,
  TEXT_ANIMATIONS,
  type TextStyle,
} from '@vellora/records/text-style/text-style.ts'

/** `on` are the animations that are switched on. */
export type TextStyleChange = Partial<Omit<TextStyle, 'animations'>> & { readonly on?: readonly string[] }

/** Where each kind's words stand when the Pipeline gives them no box. */
export const RECIPE_BOXES: Readonly<Record<DrawnTextKind, TextBox>> = {
  kinetic: { x: 0.5, y: 0.46, width: 0.84, height: 0.4 },
  lyric: { x: 0.5, y: 0.6, width: 0.84, height: 0.24 },
  promo: { x: 0.5, y: 0.3, width: 0.84, height: 0.28 },
}

const KIND_OF_ACTION = new Map<unknown, DrawnTextKind>([
  ['kinetic_render', 'kinetic'],
  ['lyric_motion_render', 'lyric'],
  ['motion_promo_render', 'promo'],
])

/** The kind of moving words that a Recipe draws, if it draws any. */
export function drawnKindOf(
  steps: readonly { readonly settings: Readonly<Record<string, unknown>> }[],
): DrawnTextKind | undefined {
  return steps.flatMap(({ settings }) => KIND_OF_ACTION.get(settings.action) ?? [])[0]
}

/** The kind's animations that a style allows; one that names none of them allows all. */
export function animationsOn(kind: DrawnTextKind, named: readonly string[]): readonly string[] {
  const all = TEXT_ANIMATIONS[kind].map(({ id }) => id)
  const on = all.filter(id => named.includes(id))
  return on.length > 0 ? on : all
}

/** The whole style after a change. What equals the Recipe's own choice is stored as no choice. */
export function changedTextStyle(kind: DrawnTextKind, style: TextStyle, change: TextStyleChange): TextStyle {
  const { font, colour, size, look, capitals, box } = { ...style, ...change }
  const on = animationsOn(kind, change.on ?? style.animations)
  const isOwnPlace = change.box && TEXT_BOX_KEYS.every(key => change.box?.[key] === RECIPE_BOXES[kind][key])
  return {
    font: font === RECIPE_FONTS[kind] ? null : font,
    animations: on.length === TEXT_ANIMATIONS[kind].length ? [] : on,
    colour,
    size,
    look: look === RECIPE_LOOKS[kind] ? null : look,
    capitals: kind !== 'kinetic' && capitals,
    box: isOwnPlace ? null : box,
  }
}
