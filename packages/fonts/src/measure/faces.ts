import { readFileSync } from 'node:fs'
import opentype, { type Font } from 'opentype.js'
import { subsetFiles } from '../packaged-files.ts'

/** A face in as many files as its letters are spread over. */
export type Face = readonly Font[]

export function readFont(path: string): Font {
  const { buffer, byteOffset, byteLength } = readFileSync(path)
  return opentype.parse(buffer.slice(byteOffset, byteOffset + byteLength))
}

export function readFace(family: string, weight: number): Face {
  return subsetFiles(family, weight, 'woff').map(readFont)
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
