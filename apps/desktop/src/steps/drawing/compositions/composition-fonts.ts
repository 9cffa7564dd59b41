import { FONT_SUBSETS, fontFileName } from '@vellora/records/drawing/font-file-names.ts'
import { SCRIPT_FONT } from '@vellora/records/drawing/general/general-drawing-lines.ts'
import { EMOJI_FONT } from '@vellora/records/text-style/emoji-font.ts'
import type { Context2D, Film, FontChoice } from './composition.ts'

/** A font file, under a name of its own: the renderer's canvas cannot join the subsets of a family. */
export type Face = { readonly name: string; readonly file: string; readonly axes?: string }

/** The words were fitted to this family's display cut, set a little tight. Its static file is up to a fifth wider. */
const VARIABLE = { family: 'Bricolage Grotesque', cut: 'opsz', opticalSize: 96, trackingEm: -0.01 }

const EMOJI_FACE: Face = { name: EMOJI_FONT.family, file: EMOJI_FONT.file }

/** The files that a film's words are drawn from, of those that a bundle has. Hebrew letters follow every font. */
export function facesOf(
  { fonts, hasEmoji }: Pick<Film, 'fonts' | 'hasEmoji'>,
  files: readonly string[],
): readonly Face[] {
  const all = fonts.length > 0 ? [...fonts, SCRIPT_FONT] : []
  const emoji = hasEmoji && files.includes(EMOJI_FONT.file) ? [EMOJI_FACE] : []
  const letters = all.flatMap(font => {
    const faces = subsetsOf(font).filter(({ file }) => files.includes(file))
    // A canvas would fall back to one of the computer's fonts without a word.
    if (faces.length === 0)
      throw new Error(`The font ${font.family} ${font.weight} is not in the video code.`)
    return faces
  })
  return [...letters, ...emoji]
}

export function setFont(context: Context2D, font: FontChoice, size: number): void {
  const isVariable = font.family === VARIABLE.family
  context.font = cssFont(font, size)
  context.fontVariationSettings = isVariable ? axesOf(font) : 'normal'
  context.letterSpacing = `${trackingOf(font, size)}px`
}

/** It names no weight: each face has the one it needs, and a canvas would thicken it once more. */
export function cssFont(font: FontChoice, size: number): string {
  const names = [font, SCRIPT_FONT].flatMap(subsetsOf).map(({ name }) => `"${name}"`)
  return `${size}px ${names.join(', ')}, "${EMOJI_FACE.name}", sans-serif`
}

export function trackingOf({ family }: FontChoice, size: number): number {
  return family === VARIABLE.family ? VARIABLE.trackingEm * size : 0
}

function subsetsOf(font: FontChoice): readonly Face[] {
  const isVariable = font.family === VARIABLE.family
  return FONT_SUBSETS.map(subset => ({
    name: `${font.family} ${font.weight} ${subset}`,
    file: fontFileName(font.family, subset, isVariable ? VARIABLE.cut : font.weight),
    ...(isVariable && { axes: axesOf(font) }),
  }))
}

function axesOf({ weight }: FontChoice): string {
  return `"opsz" ${VARIABLE.opticalSize}, "wght" ${weight}`
}
