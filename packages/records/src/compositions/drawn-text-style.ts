import { LYRIC_MOTIONS } from '../footage/lyric/lyric-plan.ts'
import { type DrawnFont, drawnFont } from '../text-style/post-fonts.ts'
import { sizeScale, type TextLook } from '../text-style/text-look.ts'
import type { TextBox } from '../text-style/text-place.ts'
import { DEFAULT_TEXT_STYLE, type DrawnTextKind, type TextStyle } from '../text-style/text-style.ts'
import { KINETIC_MOVES } from './kinetic/kinetic-sheet.ts'
import { SCENE_ANIMATIONS } from './motion-promo/motion-promo-plan.ts'

/** What each kind of drawn text uses where the Pipeline leaves the choice to it. */
export const RECIPE_FONTS: Readonly<Record<DrawnTextKind, string>> = {
  kinetic: 'bricolage',
  lyric: 'archivo',
  promo: 'bricolage',
}
export const RECIPE_LOOKS: Readonly<Record<DrawnTextKind, TextLook>> = {
  kinetic: 'plain',
  lyric: 'shadow',
  promo: 'plain',
}

/** The moves that the drawing of each kind knows. */
const MOVES = {
  kinetic: KINETIC_MOVES,
  lyric: LYRIC_MOTIONS,
  promo: SCENE_ANIMATIONS,
} as const satisfies Readonly<Record<DrawnTextKind, readonly string[]>>
type MoveOf<Kind extends DrawnTextKind> = (typeof MOVES)[Kind][number]

/** How a render draws its words. */
export type DrawnTextStyle<Move extends string = string> = {
  readonly font: DrawnFont
  readonly moves: readonly Move[]
  readonly look: {
    readonly colour: string | null
    readonly scale: number
    readonly look: TextLook
    readonly capitals: boolean
  }
  readonly box: TextBox | null
}

export function drawnTextStyle<Kind extends DrawnTextKind>(
  kind: Kind,
  style: TextStyle = DEFAULT_TEXT_STYLE,
): DrawnTextStyle<MoveOf<Kind>> {
  const capitals = kind === 'kinetic' || style.capitals
  return {
    font: drawnFont(style.font ?? RECIPE_FONTS[kind], fontUse(kind, capitals)),
    moves: allowedMoves(kind, style),
    look: {
      colour: style.colour,
      scale: sizeScale(style.size),
      look: style.look ?? RECIPE_LOOKS[kind],
      capitals,
    },
    box: style.box,
  }
}

/** The moves that a style names, or all of the kind when it names none of them. */
function allowedMoves<Kind extends DrawnTextKind>(
  kind: Kind,
  { animations }: TextStyle,
): readonly MoveOf<Kind>[] {
  const moves: readonly MoveOf<Kind>[] = MOVES[kind]
  const named = moves.filter(move => animations.includes(move))
  return named.length > 0 ? named : moves
}

function fontUse(kind: DrawnTextKind, capitals: boolean) {
  if (kind === 'kinetic') return 'capitals'
  return capitals ? (`${kind}Caps` as const) : kind
}
