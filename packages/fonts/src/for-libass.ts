import { brotliCompressSync, brotliDecompressSync, constants } from 'node:zlib'
import { setLineHeight } from './line-heights.ts'

// Offsets and numbers are those of the WOFF2 and OpenType formats.
const HEADER = { length: 8, tableCount: 12, fontSize: 16, compressedSize: 20, end: 48 }
const KNOWN_TABLE = { head: 1, name: 5, os2: 6, glyf: 10, loca: 11, none: 63 }
const NAME_RECORD_BYTES = 12
const WINDOWS = 3
const FAMILY_NAME = 1
/** The best quality takes seconds over all the fonts, and saves a tenth. */
const BROTLI = { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } }

type Table = 'head' | 'name' | 'os2'

/** A stretch of bytes; `to` is not in it. */
type Span = { readonly from: number; readonly to: number }

/**
 * A WOFF2 font that calls itself by this family name and has the line height that captions are sized for. libass finds
 * a font only by the name inside it and otherwise draws another without a word, and web fonts cut from a variable one
 * have names such as "Montserrat Thin".
 */
export function forLibass(woff2: Buffer, family: string): Buffer {
  const { span: name, lengthField, end } = findTable(woff2, 'name')
  const tables = brotliDecompressSync(woff2.subarray(end, end + woff2.readUInt32BE(HEADER.compressedSize)))
  const before = tables.subarray(name.from, name.to)
  const after = renamed(before, family)
  const tableOf = (table: Table) => tables.subarray(findTable(woff2, table).span.from)
  const isLineNew = setLineHeight(family, { os2: tableOf('os2'), head: tableOf('head') })
  if (after === before && !isLineNew) return woff2

  const data = brotliCompressSync(
    Buffer.concat([tables.subarray(0, name.from), after, tables.subarray(name.to)]),
    BROTLI,
  )
  const parts = Buffer.concat([
    woff2.subarray(0, lengthField.from),
    base128(after.length),
    woff2.subarray(lengthField.to, end),
    data,
  ])
  const font = Buffer.concat([parts], padded(parts.length))
  const fontSize = woff2.readUInt32BE(HEADER.fontSize) - padded(before.length) + padded(after.length)
  font.writeUInt32BE(font.length, HEADER.length)
  font.writeUInt32BE(fontSize, HEADER.fontSize)
  font.writeUInt32BE(data.length, HEADER.compressedSize)
  return font
}

/** Where a table lies in the unpacked data, where the directory says its length, and where that ends. */
function findTable(
  woff2: Buffer,
  wanted: Table,
): {
  readonly span: Span
  readonly lengthField: Span
  readonly end: number
} {
  let at = HEADER.end
  function readBase128(): number {
    let value = 0
    do value = value * 128 + (woff2.readUInt8(at) & 127)
    while (woff2.readUInt8(at++) > 127)
    return value
  }

  let found: { readonly span: Span; readonly lengthField: Span } | undefined
  let unpacked = 0
  for (let left = woff2.readUInt16BE(HEADER.tableCount); left > 0; left--) {
    const flags = woff2.readUInt8(at++)
    const [table, transform] = [flags & 63, flags >> 6]
    if (table === KNOWN_TABLE.none) at += 4
    const from = at
    const ownLength = readBase128()
    const isTransformed =
      table === KNOWN_TABLE.glyf || table === KNOWN_TABLE.loca ? transform === 0 : transform !== 0
    const length = isTransformed ? readBase128() : ownLength
    if (table === KNOWN_TABLE[wanted]) {
      found = { span: { from: unpacked, to: unpacked + length }, lengthField: { from, to: at } }
    }
    unpacked += length
  }
  if (!found) throw new Error(`The font has no ${wanted} table.`)
  return { ...found, end: at }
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

function base128(value: number): Buffer {
  const bytes = [value & 127]
  for (let rest = value >> 7; rest > 0; rest >>= 7) bytes.unshift((rest & 127) | 128)
  return Buffer.from(bytes)
}

function padded(length: number): number {
  return Math.ceil(length / 4) * 4
}
