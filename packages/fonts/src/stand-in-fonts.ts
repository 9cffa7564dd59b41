import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setLineHeight } from './line-heights.ts'
import { wholeFontFile } from './packaged-files.ts'
import { WORD_CLOUD_FONT_SOURCES } from './word-cloud-sources.ts'

type Names = { readonly assName: string; readonly ascent: number; readonly descent: number }

const DIRECTORY_START = 12
const DIRECTORY_ENTRY = 16

/**
 * Writes the word cloud's fonts into a folder. Free fonts whose letters are as wide stand in for those that only
 * Windows has, under their names and with their line heights, by which subtitles are sized.
 */
export function writeWordCloudFonts(folder: string): void {
  mkdirSync(folder, { recursive: true })
  for (const { file, assName, packaged, own } of Object.values(WORD_CLOUD_FONT_SOURCES)) {
    const font = readFileSync(wholeFontFile(packaged.family, packaged.style))
    writeFileSync(join(folder, file), own ? inItsName(font, { assName, ...own }) : font)
  }
}

/** A whole font file with the line height that captions are sized for. */
export function withCaptionLine(font: Buffer, family: string): Buffer {
  const sized = Buffer.from(font)
  const tableOf = (tag: string) => sized.subarray(tableEntry(sized, tag).offset)
  setLineHeight(family, { os2: tableOf('OS/2'), head: tableOf('head') })
  return sized
}

function inItsName(font: Buffer, { assName, ascent, descent }: Names): Buffer {
  const named = Buffer.concat([font, Buffer.alloc(-font.length & 3), nameTable(assName)])
  const unitsPerEm = named.readUInt16BE(tableEntry(named, 'head').offset + 18)
  const up = Math.round((ascent * unitsPerEm) / 1000)
  const down = Math.round((descent * unitsPerEm) / 1000)

  const lines = tableEntry(named, 'hhea').offset
  named.writeInt16BE(up, lines + 4)
  named.writeInt16BE(-down, lines + 6)
  const metrics = tableEntry(named, 'OS/2').offset
  named.writeUInt16BE(up, metrics + 74)
  named.writeUInt16BE(down, metrics + 76)

  const { at } = tableEntry(named, 'name')
  const length = nameTable(assName).length
  named.writeUInt32BE(named.length - length, at + 8)
  named.writeUInt32BE(length, at + 12)
  return named
}

/** Where a table stands in a font's directory, and where in the file. */
function tableEntry(font: Buffer, tag: string): { readonly at: number; readonly offset: number } {
  for (let table = 0; table < font.readUInt16BE(4); table++) {
    const at = DIRECTORY_START + table * DIRECTORY_ENTRY
    if (font.toString('latin1', at, at + 4) === tag) return { at, offset: font.readUInt32BE(at + 8) }
  }
  throw new Error(`The font has no ${tag} table.`)
}

/** A font's table of names with one name for all: its family, style, full and PostScript name, for Windows. */
function nameTable(name: string): Buffer {
  const texts = [
    [1, name],
    [2, 'Regular'],
    [4, name],
    [6, name.replaceAll(' ', '')],
  ] as const
  const header = Buffer.alloc(6 + texts.length * 12)
  header.writeUInt16BE(texts.length, 2)
  header.writeUInt16BE(header.length, 4)
  const storage = texts.map(([, text]) => Buffer.from(text, 'utf16le').swap16())
  let offset = 0
  for (const [index, [id]] of texts.entries()) {
    const length = storage[index]?.length ?? 0
    for (const [place, value] of [3, 1, 0x409, id, length, offset].entries())
      header.writeUInt16BE(value, 6 + index * 12 + place * 2)
    offset += length
  }
  return Buffer.concat([header, ...storage])
}
