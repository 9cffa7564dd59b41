/** Red, green and blue, from 0 to 255. */
export type LabelColour = readonly [number, number, number]

export const LABEL_BLACK: LabelColour = [0, 0, 0]
export const LABEL_WHITE: LabelColour = [255, 255, 255]
export const LABEL_YELLOW: LabelColour = [255, 255, 0]

/** A see-through picture of numbers and boxes, to lay over a sheet of pictures. What falls outside is left out. */
export type Labels = {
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
  const head = `P7\nWIDTH ${width}\nHEIGHT ${height}\nDEPTH 4\nMAXVAL 255\nTUPLTYPE RGB_ALPHA\nENDHDR\n`
  const file = Buffer.alloc(head.length + width * height * 4)
  file.write(head, 'latin1')
  const pixels = file.subarray(head.length)

  function rectangle(x: number, y: number, across: number, down: number, colour: LabelColour) {
    const [left, right] = [Math.max(x, 0), Math.min(x + across, width)]
    if (left >= right) return
    const painted = Uint8Array.of(...colour, 255)
    for (let row = Math.max(y, 0); row < Math.min(y + down, height); row += 1) {
      pixels.fill(painted, (row * width + left) * 4, (row * width + right) * 4)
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
    rectangle,
    glyphs,
    text(text, x, y, colour, scale) {
      glyphs(text, x - 1, y, LABEL_BLACK, scale)
      glyphs(text, x + 1, y, LABEL_BLACK, scale)
      glyphs(text, x, y - 1, LABEL_BLACK, scale)
      glyphs(text, x, y + 1, LABEL_BLACK, scale)
      glyphs(text, x, y, colour, scale)
    },
    toPam: () => file,
  }
}

/** How many pixels so many characters take across. */
export function glyphsWidth(characters: number, scale = SCALE): number {
  return characters * CELLS_PER_GLYPH * scale - scale
}
