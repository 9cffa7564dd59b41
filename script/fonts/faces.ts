import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import opentype, { type Font } from 'opentype.js'

/** A face in as many files as its letters are spread over. */
export type Face = readonly Font[]

const packages = join(import.meta.dirname, '../../node_modules')

/** The alphabets of a face, so that a letter in several files is taken from its own. */
const SUBSETS = ['latin', 'latin-ext', 'hebrew']

export function readFont(path: string): Font {
  const { buffer, byteOffset, byteLength } = readFileSync(path)
  return opentype.parse(buffer.slice(byteOffset, byteOffset + byteLength))
}

/** The folder of a family's files, as Fontsource packs them. */
export function familyFolder(family: string): string {
  return join(packages, '@fontsource', family.toLowerCase().replaceAll(' ', '-'), 'files')
}

/** A whole font file of a family, as Google Fonts offers it. */
export function wholeFontFile(family: string, style: string): string {
  const folder = join(packages, '@expo-google-fonts', family.toLowerCase().replaceAll(' ', '-'), style)
  return join(folder, `${family.replaceAll(' ', '')}_${style}.ttf`)
}

export function readFace(family: string, weight: number): Face {
  const folder = familyFolder(family)
  const files = readdirSync(folder)
  const fonts = SUBSETS.map(subset => files.find(file => file.endsWith(`-${subset}-${weight}-normal.woff`)))
    .filter(file => file !== undefined)
    .map(file => readFont(join(folder, file)))
  if (fonts.length === 0) throw new Error(`${family} has no files of weight ${weight}.`)
  return fonts
}

/** A text's width in ems, letter by letter; nothing when the face lacks one of them. */
export function widthInEms(face: Face, text: string): number | undefined {
  let width = 0
  for (const letter of text) {
    const font = face.find(each => each.hasChar(letter))
    if (!font) return undefined
    width += (font.charToGlyph(letter).advanceWidth ?? 0) / font.unitsPerEm
  }
  return width
}
