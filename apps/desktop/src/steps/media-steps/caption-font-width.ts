import { CAPTION_FONT_WIDTHS } from './caption-font-widths.ts'

/** How wide a font draws its letters, in whole pixels, measured at every size by itself. */
export type CaptionFontWidths = {
  readonly madeWith: string
  readonly font: string
  /** Of the file that was measured. */
  readonly sha256: string
  readonly sizes: Readonly<Record<string, SizeWidths>>
}

type SizeWidths = {
  readonly notInTheFont: number
  /** All letters of each width. */
  readonly letters: Readonly<Record<string, string>>
}

const WIDTHS = new Map(
  Object.entries(CAPTION_FONT_WIDTHS.sizes).map(([size, { notInTheFont, letters }]) => [
    Number(size),
    {
      notInTheFont,
      letters: new Map(
        Object.entries(letters).flatMap(([width, group]) =>
          [...group].map(letter => [letter, Number(width)] as const),
        ),
      ),
    },
  ]),
)

/** A text's width in the caption font, without tracking. */
export function captionFontWidth(text: string, size: number): number {
  const widths = WIDTHS.get(size)
  if (!widths) {
    const sizes = [...WIDTHS.keys()]
    throw new RangeError(
      `Vellora knows the caption font's widths at ${Math.min(...sizes)} to ${Math.max(...sizes)} pixels, not at ${size}.`,
    )
  }
  return [...text].reduce((sum, letter) => sum + (widths.letters.get(letter) ?? widths.notInTheFont), 0)
}
