import { brotliCompressSync, brotliDecompressSync, constants } from 'node:zlib'

// Offsets and numbers are those of the WOFF2 format.
const HEADER = { length: 8, tableCount: 12, fontSize: 16, compressedSize: 20, end: 48 }
const KNOWN_TABLE = { glyf: 10, loca: 11, svg: 36, none: 63 }
/** What a table takes of an unpacked font's directory. */
const ENTRY_BYTES = 16
/** The best quality takes seconds over all the fonts, and saves a tenth. */
const BROTLI = { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } }

/** A stretch of bytes; `to` is not in it. */
type Span = { readonly from: number; readonly to: number }

/** Where the pictures lie in the unpacked data, where the directory tells of them, and where it ends. */
type Pictures = { readonly span: Span; readonly entry: Span; readonly end: number }

/** A font without its letters' SVG pictures. */
export function withoutSvg(woff2: Buffer): Buffer {
  const { span, entry, end } = findPictures(woff2)
  const tables = brotliDecompressSync(woff2.subarray(end, end + woff2.readUInt32BE(HEADER.compressedSize)))
  const data = brotliCompressSync(
    Buffer.concat([tables.subarray(0, span.from), tables.subarray(span.to)]),
    BROTLI,
  )
  const directory = [woff2.subarray(0, entry.from), woff2.subarray(entry.to, end)]
  const parts = Buffer.concat([...directory, data])
  const font = Buffer.concat([parts], padded(parts.length))
  font.writeUInt32BE(font.length, HEADER.length)
  font.writeUInt16BE(woff2.readUInt16BE(HEADER.tableCount) - 1, HEADER.tableCount)
  const size = woff2.readUInt32BE(HEADER.fontSize) - padded(span.to - span.from) - ENTRY_BYTES
  font.writeUInt32BE(size, HEADER.fontSize)
  font.writeUInt32BE(data.length, HEADER.compressedSize)
  return font
}

function findPictures(woff2: Buffer): Pictures {
  let at = HEADER.end
  function readBase128(): number {
    let value = 0
    do value = value * 128 + (woff2.readUInt8(at) & 127)
    while (woff2.readUInt8(at++) > 127)
    return value
  }

  let found: Omit<Pictures, 'end'> | undefined
  let unpacked = 0
  for (let left = woff2.readUInt16BE(HEADER.tableCount); left > 0; left--) {
    const start = at
    const flags = woff2.readUInt8(at++)
    const [table, transform] = [flags & 63, flags >> 6]
    if (table === KNOWN_TABLE.none) at += 4
    const ownLength = readBase128()
    const isTransformed =
      table === KNOWN_TABLE.glyf || table === KNOWN_TABLE.loca ? transform === 0 : transform !== 0
    const length = isTransformed ? readBase128() : ownLength
    if (table === KNOWN_TABLE.svg) {
      found = { span: { from: unpacked, to: unpacked + length }, entry: { from: start, to: at } }
    }
    unpacked += length
  }
  if (!found) throw new Error('The font has no SVG pictures.')
  return { ...found, end: at }
}

function padded(length: number): number {
  return Math.ceil(length / 4) * 4
}
