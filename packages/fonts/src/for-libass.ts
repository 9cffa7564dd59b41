import { readWoff, trueTypeFile } from './font-tables.ts'
import { setLineHeight } from './line-heights.ts'

// Offsets and numbers are those of the OpenType format.
const NAME_RECORD_BYTES = 12
const WINDOWS = 3
const FAMILY_NAME = 1
const CHARACTER_MAP_BYTES = 8
const CHARACTERS = { basic: 1, all: 10 }

/**
 * A WOFF font as a TrueType file that calls itself by this family name and has the line height that captions are sized
 * for. libass finds a font only by the name inside it and otherwise draws another without a word, and web fonts cut from
 * a variable one have names such as "Montserrat Thin". Not every FFmpeg's libass reads WOFF2: some then draw no words.
 */
export function forLibass(woff: Buffer, family: string): Buffer {
  const tables = readWoff(woff)
  const tableOf = (tag: string) => {
    const table = tables.get(tag)
    if (!table) throw new Error(`The font has no ${tag} table.`)
    return table
  }
  setLineHeight(family, { os2: tableOf('OS/2'), head: tableOf('head') })
  mapAllCharacters(tableOf('cmap'))
  tables.set('name', renamed(tableOf('name'), family))
  return trueTypeFile(tables)
}

/**
 * libass reads the first character map for Windows, which may lack what came to Unicode late, such as emoji: it gets the
 * other one's place.
 */
function mapAllCharacters(table: Buffer): void {
  const maps = Array.from({ length: table.readUInt16BE(2) }, (_, index) => 4 + index * CHARACTER_MAP_BYTES)
  const mapOf = (characters: number) =>
    maps.find(map => table.readUInt16BE(map) === WINDOWS && table.readUInt16BE(map + 2) === characters)
  const [basic, all] = [mapOf(CHARACTERS.basic), mapOf(CHARACTERS.all)]
  if (basic !== undefined && all !== undefined) table.writeUInt32BE(table.readUInt32BE(all + 4), basic + 4)
}

/** Points a name table's family records at a text added to its end. Its other names, such as the licence, stay. */
function renamed(table: Buffer, family: string): Buffer {
  const text = Buffer.from(family, 'utf16le').swap16()
  const storage = table.readUInt16BE(4)
  const textOf = (record: number) =>
    table.subarray(storage + table.readUInt16BE(record + 10)).subarray(0, table.readUInt16BE(record + 8))
  const wrong = Array.from({ length: table.readUInt16BE(2) }, (_, index) => 6 + index * NAME_RECORD_BYTES)
    .filter(
      record => table.readUInt16BE(record) === WINDOWS && table.readUInt16BE(record + 6) === FAMILY_NAME,
    )
    .filter(record => !textOf(record).equals(text))
  if (wrong.length === 0) return table

  const longer = Buffer.concat([table, text])
  for (const record of wrong) {
    longer.writeUInt16BE(text.length, record + 8)
    longer.writeUInt16BE(table.length - storage, record + 10)
  }
  return longer
}
