import { t } from '../core/words.ts'
import { contrastRatio, TEXT_CONTRAST } from './contrast.ts'

/** The names are for `t`. */
export const TEXT_SIZES = [
  { id: 'small', name: 'Smaller', scale: 0.84 },
  { id: 'standard', name: 'Standard', scale: 1 },
  { id: 'big', name: 'Bigger', scale: 1.16 },
] as const
export type TextSize = (typeof TEXT_SIZES)[number]['id']

export function textSizeName(size: TextSize): string {
  return t(TEXT_SIZES.find(({ id }) => id === size)?.name ?? 'Standard')
}

/** What sets the letters off from the picture; the names are for `t`. */
export const TEXT_LOOKS = [
  { id: 'plain', name: 'Plain' },
  { id: 'shadow', name: 'Shadow' },
  { id: 'outline', name: 'Outline' },
  { id: 'box', name: 'Box' },
] as const
export type TextLook = (typeof TEXT_LOOKS)[number]['id']

/** How far a box reaches past its words on each side, and what it adds to a row of words, in em. */
export const BOX_PAD_EM = 0.22
export const BOX_EXTRA_EM = 2 * BOX_PAD_EM

const COLOUR = /^#[0-9a-f]{6}$/i
const DARK = '#111111'
const LIGHT = '#ffffff'

export function isTextSize(value: unknown): value is TextSize {
  return TEXT_SIZES.some(({ id }) => id === value)
}

export function isTextLook(value: unknown): value is TextLook {
  return TEXT_LOOKS.some(({ id }) => id === value)
}

export function isTextColour(value: unknown): value is string {
  return typeof value === 'string' && COLOUR.test(value)
}

export function sizeScale(size: TextSize): number {
  return TEXT_SIZES.find(({ id }) => id === size)?.scale ?? 1
}

/** The chosen colour of letters where it can be read, else the look's own. */
export function readableLetters(chosen: string | null, background: string, own: string): string {
  return chosen !== null && contrastRatio(chosen, background) >= TEXT_CONTRAST ? chosen : own
}

/** The colour that stands out against letters of an ink: dark for a light ink. */
export function counterOf(ink: string): string {
  return contrastRatio(ink, '#000000') >= contrastRatio(ink, LIGHT) ? DARK : LIGHT
}
