/** Red, green and blue, from 0 to 255. */
export type LabelColour = readonly [number, number, number]

export const LABEL_BLACK: LabelColour = [0, 0, 0]
export const LABEL_WHITE: LabelColour = [255, 255, 255]
export const LABEL_YELLOW: LabelColour = [255, 255, 0]

/** A see-through picture of numbers and boxes, to lay over a sheet of pictures. What falls outside is left out. */
export type Labels = {
  readonly set: (x: number, y: number, colour: LabelColour) => void
  readonly rectangle: (x: number, y: number, width: number, height: number, colour: LabelColour) => void
  readonly glyphs: (text: string, x: number, y: number, colour: LabelColour, scale?: number) => void
  /** Glyphs with a dark edge, which read on every picture. */
  readonly text: (text: string, x: number, y: number, colour: LabelColour, scale?: number) => void
  /** In the Netpbm form that FFmpeg reads. */
  readonly toPam: () => Buffer<ArrayBuffer>
}

const SCALE = 2
const GLYPH_CELLS = 3
const CELLS_PER_GLYPH = GLYPH_CELLS + 1

/** Rows from the top; the bits of a row are its cells. */
const GLYPHS = new Map([
  ['0', [7, 5, 5, 5, 7]],
  ['1', [2, 6, 2, 2, 7]],
  ['2', [7, 1, 7, 4, 7]],
  ['3', [7, 1, 7, 1, 7]],
  ['4', [5, 5, 7, 1, 1]],
  ['5', [7, 4, 7, 1, 7]],
  ['6', [7, 4, 7, 5, 7]],
  ['7', [7, 1, 1, 1, 1]],
  ['8', [7, 5, 7, 5, 7]],
  ['9', [7, 5, 7, 1, 7]],
  ['.', [0, 0, 0, 0, 2]],
])

export function createLabels(width: number, height: number): Labels {
  const pixels = Buffer.alloc(width * height * 4)

  function set(x: number, y: number, [red, green, blue]: LabelColour) {
    if (x < 0 || y < 0 || x >= width || y >= height) return
    pixels.set([red, green, blue, 255], (y * width + x) * 4)
  }

  function rectangle(x: number, y: number, across: number, down: number, colour: LabelColour) {
    for (let row = 0; row < down; row += 1) {
      for (let column = 0; column < across; column += 1) set(x + column, y + row, colour)
    }
  }

  function glyphs(text: string, x: number, y: number, colour: LabelColour, scale = SCALE) {
    for (const [place, character] of [...text].entries()) {
      const left = x + place * CELLS_PER_GLYPH * scale
      for (const [row, cells] of (GLYPHS.get(character) ?? []).entries()) {
        for (let cell = 0; cell < GLYPH_CELLS; cell += 1) {
          const isPainted = (cells & (4 >> cell)) !== 0
          if (isPainted) rectangle(left + cell * scale, y + row * scale, scale, scale, colour)
        }
      }
    }
  }

  return {
    set,
    rectangle,
    glyphs,
    text(text, x, y, colour, scale) {
      glyphs(text, x - 1, y, LABEL_BLACK, scale)
      glyphs(text, x + 1, y, LABEL_BLACK, scale)
      glyphs(text, x, y - 1, LABEL_BLACK, scale)
      glyphs(text, x, y + 1, LABEL_BLACK, scale)
      glyphs(text, x, y, colour, scale)
    },
    toPam() {
      const head = `P7\nWIDTH ${width}\nHEIGHT ${height}\nDEPTH 4\nMAXVAL 255\nTUPLTYPE RGB_ALPHA\nENDHDR\n`
      return Buffer.concat([Buffer.from(head, 'latin1'), pixels])
    },
  }
}

/** How many pixels so many characters take across. */
export function glyphsWidth(characters: number, scale = SCALE): number {
  return characters * CELLS_PER_GLYPH * scale - scale
}
