/*
 * Builds a zip archive in memory. Each text is deflated and written behind its own header, and a
 * directory record notes where that entry starts; the directory and an end record follow the last
 * entry.
 */
import { promisify } from 'node:util'
import { crc32, deflateRaw } from 'node:zlib'

export const deflate = promisify(deflateRaw)

const VERSION = 20
const UTF8_NAMES = 0x0800
const DEFLATED = 8
const FIRST_OF_JANUARY_1980 = 0x0021

/** A zip file of texts, in the order given. No ZIP64. */
export async function zip(files: readonly (readonly [path: string, text: string])[]): Promise<Uint8Array> {
  const entries: Buffer[] = []
  const directory: Buffer[] = []
  let offset = 0
  for (const [path, text] of files) {
    const name = Buffer.from(path)
    const bytes = Buffer.from(text)
    const packed = await deflate(bytes)
    // The entry's header and its directory record share these fields in the same order. The
    // checksum and the last length are those of the unpacked bytes.
    const facts = Buffer.concat([
      shorts(VERSION, UTF8_NAMES, DEFLATED, 0, FIRST_OF_JANUARY_1980),
      longs(crc32(bytes), packed.length, bytes.length),
      shorts(name.length, 0),
    ])
    const entry = Buffer.concat([longs(0x04034b50), facts, name, packed])
    entries.push(entry)
    // Must come before offset grows, since the record stores the entry's start. After the loop,
    // offset is where the directory begins.
    directory.push(longs(0x02014b50), shorts(VERSION), facts, shorts(0, 0, 0), longs(0, offset), name)
    offset += entry.length
  }
  const central = Buffer.concat(directory)
  const end = [
    longs(0x06054b50),
    shorts(0, 0, files.length, files.length),
    longs(central.length, offset),
    shorts(0),
  ]
  return Buffer.concat([...entries, central, ...end])
}

const shorts = (...values: number[]) => littleEndian(2, values)
const longs = (...values: number[]) => littleEndian(4, values)

/**
 * writeUIntLE throws when a value does not fit its size, so 65536 files fail instead of being
 * counted as 0.
 */
function littleEndian(size: number, values: readonly number[]): Buffer {
  const bytes = Buffer.alloc(size * values.length)
  for (const [place, value] of values.entries()) bytes.writeUIntLE(value, place * size, size)
  return bytes
}
