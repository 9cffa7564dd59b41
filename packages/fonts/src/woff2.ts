import { brotliCompressSync, brotliDecompressSync, constants } from 'node:zlib'

// Offsets and numbers are those of the WOFF2 format.
const HEADER = { length: 8, tableCount: 12, fontSize: 16, compressedSize: 20, end: 48 }
const KNOWN_TABLE = { cmap: 0, head: 1, name: 5, os2: 6, glyf: 10, loca: 11, svg: 36, none: 63 }
/** What a table takes of an unpacked font's directory. */
const ENTRY_BYTES = 16
/** The best quality takes seconds over all the fonts, and saves a tenth. */
const BROTLI = { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } }

export type TableName = 'cmap' | 'head' | 'name' | 'os2' | 'svg'

/** A stretch of bytes; `to` is not in it. */
type Span = { readonly from: number; readonly to: number }

/** Where a table lies in the unpacked data, and where in the file the directory tells of it, and of its length. */
type Table = { readonly span: Span; readonly entry: Span; readonly lengthField: Span }

/** What is changed in a font; `grown` is by how many bytes its unpacked file grows. */
type Changed = {
  readonly directory: readonly Uint8Array[]
  readonly tables: readonly Uint8Array[]
  readonly grown: number
  readonly tableCount?: number
}

export function unpackedTables(woff2: Buffer): Buffer {
  const { end } = findTable(woff2, 'head')
  return brotliDecompressSync(woff2.subarray(end, end + woff2.readUInt32BE(HEADER.compressedSize)))
}

export function withTable(woff2: Buffer, tables: Buffer, name: TableName, data: Buffer): Buffer {
  const { span, lengthField, end } = findTable(woff2, name)
  return repacked(woff2, {
    directory: [
      woff2.subarray(HEADER.end, lengthField.from),
      base128(data.length),
      woff2.subarray(lengthField.to, end),
    ],
    tables: [tables.subarray(0, span.from), data, tables.subarray(span.to)],
    grown: padded(data.length) - padded(span.to - span.from),
  })
}

export function withoutTable(woff2: Buffer, name: TableName): Buffer {
  const { span, entry, end } = findTable(woff2, name)
  const tables = unpackedTables(woff2)
  return repacked(woff2, {
    directory: [woff2.subarray(HEADER.end, entry.from), woff2.subarray(entry.to, end)],
    tables: [tables.subarray(0, span.from), tables.subarray(span.to)],
    grown: -padded(span.to - span.from) - ENTRY_BYTES,
    tableCount: woff2.readUInt16BE(HEADER.tableCount) - 1,
  })
}

export function findTable(woff2: Buffer, wanted: TableName): Table & { readonly end: number } {
  let at = HEADER.end
  function readBase128(): number {
    let value = 0
    do value = value * 128 + (woff2.readUInt8(at) & 127)
    while (woff2.readUInt8(at++) > 127)
    return value
  }

  let found: Table | undefined
  let unpacked = 0
  for (let left = woff2.readUInt16BE(HEADER.tableCount); left > 0; left--) {
    const start = at
    const flags = woff2.readUInt8(at++)
    const [table, transform] = [flags & 63, flags >> 6]
    if (table === KNOWN_TABLE.none) at += 4
    const from = at
    const ownLength = readBase128()
    const isTransformed =
      table === KNOWN_TABLE.glyf || table === KNOWN_TABLE.loca ? transform === 0 : transform !== 0
    const length = isTransformed ? readBase128() : ownLength
    if (table === KNOWN_TABLE[wanted]) {
      found = {
        span: { from: unpacked, to: unpacked + length },
        entry: { from: start, to: at },
        lengthField: { from, to: at },
      }
    }
    unpacked += length
  }
  if (!found) throw new Error(`The font has no ${wanted} table.`)
  return { ...found, end: at }
}

function repacked(woff2: Buffer, { directory, tables, grown, tableCount }: Changed): Buffer {
  const data = brotliCompressSync(Buffer.concat(tables), BROTLI)
  const parts = Buffer.concat([woff2.subarray(0, HEADER.end), ...directory, data])
  const font = Buffer.concat([parts], padded(parts.length))
  font.writeUInt32BE(font.length, HEADER.length)
  font.writeUInt32BE(woff2.readUInt32BE(HEADER.fontSize) + grown, HEADER.fontSize)
  font.writeUInt32BE(data.length, HEADER.compressedSize)
  if (tableCount !== undefined) font.writeUInt16BE(tableCount, HEADER.tableCount)
  return font
}

function base128(value: number): Buffer {
  const bytes = [value & 127]
  for (let rest = value >> 7; rest > 0; rest >>= 7) bytes.unshift((rest & 127) | 128)
  return Buffer.from(bytes)
}

function padded(length: number): number {
  return Math.ceil(length / 4) * 4
}
