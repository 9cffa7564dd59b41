import { sumOf } from '../../core/sums.ts'
import { EMOJI_EM } from '../../text-style/emoji-font.ts'
import { drawnFont } from '../../text-style/post-fonts.ts'
import { lyricWordKey } from './lyric-words.ts'

/** The share of a line's width that its type is fitted to. */
export const LYRIC_MEASURE = 0.85

/** How wide type is drawn. */
export type TypeFit = {
  readonly fontWidth: number
  /** For Hebrew letters, when the font has a width of their own. */
  readonly hebrewWidth?: number
  readonly scale: number
  /** What the look adds to a line, in em. */
  readonly extraEm: number
}

/** The sizes that a line may have, in pixels, and the most rows that it may take. */
export type TypeSizes = {
  readonly size: number
  readonly minSize: number
  readonly lineHeight: number
  readonly maxLines: number
}

/** The font of lyrics, unless the Pipeline's text style sets another. */
export const LYRIC_FONT = drawnFont('archivo', 'lyric')
/** The colour of lyrics whose look has none. */
export const LYRIC_INK = '#ffffff'

const { width: fontWidth, hebrewWidth = fontWidth } = LYRIC_FONT
/** How wide `LYRIC_FONT` is drawn. */
export const ARCHIVO_FIT: TypeFit = { fontWidth, hebrewWidth, scale: 1, extraEm: 0 }

/** A letter's width, in em: more to be safe when a size is chosen, and as it is drawn. */
const GLYPH_EM = 0.45
const DRAWN_GLYPH_EM = 0.42
const SIZE_STEP = 4
/** The last resort goes down to this share of the smallest size. */
const UNDER_LEAST_SHARE = 0.75

const ROWS_FROM_WORDS = 4
const PAUSE_END = /[,;:.!?—–-]$/
const PAUSE_BONUS = 4
const LEANING_WORDS = new Set(
  'a an the to of and or but my your his her our their its in on at with from into i im is are be so if'.split(
    ' ',
  ),
)
const LEANING_COST = 10

const MARK = /^\p{M}$/u
const HEBREW = /^\p{Script=Hebrew}$/u
const EMOJI = /^\p{Emoji_Presentation}$/u

/** How many words the first of two rows holds; `undefined` for a line that stays on one. */
export function lyricRowBreak(words: readonly string[]): number | undefined {
  if (words.length < ROWS_FROM_WORDS) return undefined
  const costs = words.slice(1).map((_, index) => {
    const [first, rest] = [words.slice(0, index + 1), words.slice(index + 1)]
    const last = words[index] ?? ''
    return (
      Math.abs(first.join(' ').length - rest.join(' ').length) -
      (PAUSE_END.test(last) ? PAUSE_BONUS : 0) +
      (leansOnNext(last) ? LEANING_COST : 0)
    )
  })
  return costs.indexOf(Math.min(...costs)) + 1
}

/** Whether a word belongs to the next one, so that no row ends with it. */
export function leansOnNext(word: string): boolean {
  return LEANING_WORDS.has(lyricWordKey(word))
}

/** The size at which words are set across a width, in pixels. */
export function lyricFontSize(
  words: readonly string[],
  width: number,
  sizes: TypeSizes,
  fit: TypeFit,
  height = Number.POSITIVE_INFINITY,
  firstRow?: number,
): number {
  return Math.round(fittedSize(words, width, sizes, fit, height, firstRow) * fit.scale)
}

/** How wide a row of words is drawn, in pixels. */
export function lyricRowWidth(words: readonly string[], size: number, fit: TypeFit = ARCHIVO_FIT): number {
  const letters = sumOf(words.map(word => letterCount(word, fit)))
  return (letters + words.length - 1) * size * DRAWN_GLYPH_EM * fit.fontWidth
}

function fittedSize(
  words: readonly string[],
  width: number,
  { size: largest, minSize, lineHeight, maxLines }: TypeSizes,
  fit: TypeFit,
  height: number,
  firstRow: number | undefined,
): number {
  const letters = words.map(word => letterCount(word, fit))
  const letterWidth = GLYPH_EM * fit.fontWidth
  // No letter is ever larger, whatever the settings allow.
  for (let size = steppedDown(largest, width / letterWidth); size > minSize; size -= SIZE_STEP) {
    const room = Math.floor((width - size * fit.extraEm) / (size * letterWidth))
    const rows = rowsNeeded(letters, room, firstRow)
    if (rows <= maxLines && rows * size * fit.scale * lineHeight <= height) return size
  }
  if (firstRow === undefined || maxLines < 2) return minSize
  const rows = [words.slice(0, firstRow), words.slice(firstRow)]
  const widestEm = Math.max(...rows.map(row => lyricRowWidth(row, 1, fit))) + fit.extraEm
  const under = steppedDown(minSize, width / LYRIC_MEASURE / widestEm)
  return under >= UNDER_LEAST_SHARE * minSize ? under : minSize
}

/** A size, or the first step down from it that is no larger than `most`. */
function steppedDown(size: number, most: number): number {
  return size - Math.max(0, Math.ceil((size - most) / SIZE_STEP)) * SIZE_STEP
}

/** How many rows words take, the word at `firstRow` opening one; endless when a word is too long for a row. */
function rowsNeeded(letters: readonly number[], room: number, firstRow: number | undefined): number {
  if (letters.some(count => count > room)) return Number.POSITIVE_INFINITY
  let rows = 0
  let row = Number.POSITIVE_INFINITY
  for (const [index, count] of letters.entries()) {
    const joined = row + 1 + count
    if (joined <= room && index !== firstRow) row = joined
    else {
      rows += 1
      row = count
    }
  }
  return rows
}

/** A word's width in letters of the font. */
function letterCount(word: string, fit: TypeFit): number {
  const hebrew = (fit.hebrewWidth ?? fit.fontWidth) / fit.fontWidth
  const widths = Array.from(word, character => {
    if (MARK.test(character)) return 0
    if (EMOJI.test(character)) return EMOJI_EM / (DRAWN_GLYPH_EM * fit.fontWidth)
    return HEBREW.test(character) ? hebrew : 1
  })
  return sumOf(widths)
}
