import { meanOf } from '../../core/sums.ts'
import type { TimeStretch } from '../../timings/time-stretches.ts'
import type { WordCloudRules } from './word-cloud-rules.ts'

/** Asks for a frame of the picture as a small grid of greys. */
export type WordCloudGrab = { readonly at: number; readonly width: number; readonly height: number }

/** A frame's greys from 0 to 255, row by row; nothing when it could not be read. */
export type Brightness = (grab: WordCloudGrab) => ArrayLike<number> | undefined

/** A text where it is drawn: the middle of its bottom, in the frame. */
export type PlacedText = {
  readonly shown: string
  readonly size: number
  readonly x: number
  readonly bottom: number
}

export type Ink = { readonly dark: boolean; readonly edge: string }

type Tone = { readonly mean: number; readonly spread: number }

const BOX_WIDTH = 0.55
const BOX_HEIGHT = 0.75
const BRIGHT = 0.62
const BLOCK_GRID = { width: 27, height: 48 }
/** The rows of that grid that a shot's words lie in. */
const BLOCK_ROWS = { from: 5, to: 24 }

/** The middle of a shot, once for its words and once for the whole block. */
export function grabsOf(
  { start, end }: TimeStretch,
  { grid }: Pick<WordCloudRules, 'grid'>,
): { readonly words: WordCloudGrab; readonly block: WordCloudGrab } {
  const at = (start + end) / 2
  return { words: { at, width: grid.width, height: grid.height }, block: { at, ...BLOCK_GRID } }
}

export function grabbed(brightness: Brightness, grab: WordCloudGrab): ArrayLike<number> | undefined {
  const cells = brightness(grab)
  const { at, width, height } = grab
  if (cells && cells.length !== width * height)
    throw new Error(`The frame at ${at} s was read as ${cells.length} cells, not ${width} by ${height}.`)
  return cells
}

/** How bright the picture is behind a text. */
export function behind(
  cells: ArrayLike<number> | undefined,
  { shown, size, x, bottom }: PlacedText,
  { width, height, grid }: Pick<WordCloudRules, 'width' | 'height' | 'grid'>,
): Tone | undefined {
  const half = (BOX_WIDTH * size * Math.max(1, [...shown].length)) / 2
  const column = (at: number) => Math.trunc((at * grid.width) / width)
  const row = (at: number) => Math.trunc((at * grid.height) / height)
  return (
    cells &&
    toneOf(cells, grid.width, {
      left: Math.max(0, column(x - half)),
      right: Math.min(grid.width - 1, column(x + half)),
      top: Math.max(0, row(bottom - BOX_HEIGHT * size)),
      bottom: Math.min(grid.height - 1, row(bottom)),
    })
  )
}

export function blockIsBright(cells: ArrayLike<number> | undefined): boolean {
  const { from: top, to: bottom } = BLOCK_ROWS
  const band = { left: 0, right: BLOCK_GRID.width - 1, top, bottom }
  return cells !== undefined && (toneOf(cells, BLOCK_GRID.width, band)?.mean ?? 0) > BRIGHT
}

/** Whether words that are seen together are drawn in dark letters, and the edge they need to be read on all of it. */
export function inkOf(
  tones: readonly (Tone | undefined)[],
  isBlockBright: boolean,
  { mixed, strongEdge }: Pick<WordCloudRules, 'mixed' | 'strongEdge'>,
): Ink {
  const seen = tones.filter(tone => tone !== undefined)
  if (seen.length === 0) return { dark: isBlockBright, edge: '' }
  const isMixed = seen.some(({ spread }) => spread > mixed)
  const bright = seen.filter(({ mean }) => mean > BRIGHT)
  if (!isMixed && bright.length === seen.length) return { dark: true, edge: '' }
  return { dark: false, edge: isMixed || bright.length > 0 ? strongEdge : '' }
}

function toneOf(
  cells: ArrayLike<number>,
  columns: number,
  box: { readonly left: number; readonly right: number; readonly top: number; readonly bottom: number },
): Tone | undefined {
  const values: number[] = []
  for (let row = box.top; row <= box.bottom; row++)
    for (let column = box.left; column <= box.right; column++)
      values.push((cells[row * columns + column] ?? 0) / 255)
  if (values.length === 0) return undefined
  const mean = meanOf(values)
  return { mean, spread: Math.sqrt(meanOf(values.map(value => (value - mean) ** 2))) }
}
