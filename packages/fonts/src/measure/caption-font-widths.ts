import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import freetype, { type FontFace } from '@julusian/freetype2'
import { SCRIPT_FONT } from '@vellora/records/drawing/general/general-drawing-lines.ts'
import { familyFolder } from '../packaged-files.ts'

const FILE = 'archivo-narrow-latin-500-normal.woff'
/** The caption font has no Hebrew letters: they are drawn in this one. */
const HEBREW_FILE = `noto-sans-hebrew-hebrew-${SCRIPT_FONT.weight}-normal.woff`
const HEBREW_LETTER = /\p{Script=Hebrew}|₪/u
const SMALLEST_SIZE = 24
const LARGEST_SIZE = 72

/** How wide the caption font draws each letter, hinted to whole pixels: by its letters, at one size after the other. */
export function measureCaptionFont(): object {
  const file = readFileSync(join(familyFolder('Archivo Narrow'), FILE))
  const face = freetype.NewMemoryFace(file)
  const hebrew = freetype.NewMemoryFace(readFileSync(join(familyFolder(SCRIPT_FONT.family), HEBREW_FILE)))
  const widths = new Map<string, number[]>()
  const notInTheFont: number[] = []
  for (let size = SMALLEST_SIZE; size <= LARGEST_SIZE; size += 1) {
    const measured = [
      ...letterWidths(face, size),
      ...letterWidths(hebrew, size).filter(({ letter }) => HEBREW_LETTER.test(letter)),
    ]
    for (const { letter, width } of measured) widths.set(letter, [...(widths.get(letter) ?? []), width])
    notInTheFont.push(widthOf(face, 0))
  }
  const alike = Map.groupBy(widths.keys(), letter => widths.get(letter)?.join(' '))
  return {
    madeWith: `script/measure-fonts, FreeType ${freetype.FreeTypeVersion}`,
    font: FILE,
    sha256: createHash('sha256').update(file).digest('hex'),
    smallestSize: SMALLEST_SIZE,
    notInTheFont: notInTheFont.join(' '),
    letters: Object.fromEntries(Array.from(alike, ([series, letters]) => [letters.join(''), series])),
  }
}

function letterWidths(face: FontFace, size: number): { readonly letter: string; readonly width: number }[] {
  face.setPixelSizes(0, size)
  const widths = []
  for (let char = face.getFirstChar(); char; char = face.getNextChar(char.charCode)) {
    widths.push({ letter: String.fromCodePoint(char.charCode), width: widthOf(face, char.glyphIndex) })
  }
  return widths
}

function widthOf(face: FontFace, glyph: number): number {
  return face.loadGlyph(glyph).metrics.horiAdvance / 64
}
