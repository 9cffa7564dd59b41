import type { PictureSize } from '@vellora/records/compositions/pictures/post-pictures.ts'
import { createLabels, glyphsWidth, LABEL_BLACK, LABEL_WHITE } from './labels.ts'

/** Around the digits of a label. */
export const LABEL_PADDING = 6
const GLYPH_ROWS = 5

/** A sheet's tiles, which fill it row by row. */
export type TileGrid = { readonly tile: PictureSize; readonly columns: number; readonly count: number }

export function gridRows({ count, columns }: TileGrid): number {
  return Math.ceil(count / columns)
}

export function gridSize(grid: TileGrid): PictureSize {
  return { width: grid.columns * grid.tile.width, height: gridRows(grid) * grid.tile.height }
}

export function tileCorner(
  { tile, columns }: TileGrid,
  place: number,
): { readonly x: number; readonly y: number } {
  return { x: (place % columns) * tile.width, y: Math.floor(place / columns) * tile.height }
}

/** The FFmpeg filters that lay a stream's frames out. With `nb_frames` in place of the trim, spare cells stay unpainted. */
export function tileFilter(grid: TileGrid): string {
  return `trim=end_frame=${grid.count},tile=${grid.columns}x${gridRows(grid)}:color=white`
}

export function labelHeight(scale: number): number {
  return 2 * LABEL_PADDING + GLYPH_ROWS * scale
}

/** A label picture with each tile's number in its corner, white on a black box. */
export function tileNumbers(grid: TileGrid, scale: number, first = 1): Uint8Array {
  const { width, height } = gridSize(grid)
  const labels = createLabels(width, height)
  for (let place = 0; place < grid.count; place++) {
    const number = String(first + place)
    const { x, y } = tileCorner(grid, place)
    labels.rectangle(
      x,
      y,
      2 * LABEL_PADDING + glyphsWidth(number.length, scale),
      labelHeight(scale),
      LABEL_BLACK,
    )
    labels.glyphs(number, x + LABEL_PADDING, y + LABEL_PADDING, LABEL_WHITE, scale)
  }
  return labels.toPam()
}
