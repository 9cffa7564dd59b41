import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import freetype, { type FontFace } from '@julusian/freetype2'
import { familyFolder } from '../packaged-files.ts'

const FILE = 'archivo-narrow-latin-500-normal.woff'
const SMALLEST_SIZE = 24
const LARGEST_SIZE = 72

/** How wide the caption font draws each letter at each size, hinted to whole pixels. */
export function measureCaptionFont(): object {
  const file = readFileSync(join(familyFolder('Archivo Narrow'), FILE))
  const face = freetype.NewMemoryFace(file)
  const sizes = Array.from({ length: LARGEST_SIZE - SMALLEST_SIZE + 1 }, (_, index) => SMALLEST_SIZE + index)
  return {
    madeWith: `script/measure-fonts, FreeType ${freetype.FreeTypeVersion}`,
    font: FILE,
    sha256: createHash('sha256').update(file).digest('hex'),
    sizes: Object.fromEntries(sizes.map(size => [size, widthsAt(face, size)])),
  }
}

function widthsAt(face: FontFace, size: number): object {
  face.setPixelSizes(0, size)
  const letters: Record<number, string> = {}
  for (let char = face.getFirstChar(); char; char = face.getNextChar(char.charCode)) {
    const width = widthOf(face, char.glyphIndex)
    letters[width] = (letters[width] ?? '') + String.fromCodePoint(char.charCode)
  }
  return { notInTheFont: widthOf(face, 0), letters }
}

function widthOf(face: FontFace, glyph: number): number {
  return face.loadGlyph(glyph).metrics.horiAdvance / 64
}
