import { isOneOf } from '../core/parsed.ts'

export const FONT_SUBSETS = ['latin', 'latin-ext', 'hebrew'] as const
export type FontSubset = (typeof FONT_SUBSETS)[number]

/** The name of a shipped font file; `cut` is its weight, or the axis of a variable font. */
export function fontFileName(family: string, subset: FontSubset, cut: number | string): string {
  return `${family.toLowerCase().replaceAll(' ', '-')}-${subset}-${cut}-normal.woff2`
}

/** What a file holds of a family; `undefined` for a file of another family, or a variable one. */
export function readFontFileName(
  name: string,
  family: string,
): { readonly subset: FontSubset; readonly weight: number } | undefined {
  const [, subset, weight = ''] = /-(latin-ext|latin|hebrew)-(\d+)-normal\.woff2$/.exec(name) ?? []
  if (!isOneOf(FONT_SUBSETS, subset) || name !== fontFileName(family, subset, weight)) return undefined
  return { subset, weight: Number(weight) }
}
