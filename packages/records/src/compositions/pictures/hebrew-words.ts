import { HEBREW_WORDS_WIDTHS } from './hebrew-words-widths.ts'

/** The Post font that words with Hebrew among them are set in: the serif of all other words has no Hebrew letters. */
export const HEBREW_WORDS_FONT = 'frank-ruhl-libre'

/** Subtitles fit a line of so many em into a font size. */
const LINE_HEIGHT = 1.1

const WIDTHS = new Map(
  Object.entries(HEBREW_WORDS_WIDTHS).flatMap(([units, letters]) =>
    [...letters].map(letter => [letter, Number(units) / 1000 / LINE_HEIGHT] as const),
  ),
)

export function isInHebrewFont(letter: string): boolean {
  return WIDTHS.has(letter)
}

/** A text's width in pixels, as subtitles draw it at a font size. */
export function hebrewWordsWidth(text: string, size: number): number {
  return size * [...text].reduce((width, letter) => width + (WIDTHS.get(letter) ?? 0), 0)
}
