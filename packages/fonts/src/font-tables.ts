import { inflateSync } from 'node:zlib'

// Offsets and numbers are those of the WOFF and OpenType formats.
const WOFF = { tableCount: 12, headerBytes: 44, entryBytes: 20 }
const TRUE_TYPE = { version: 0x00010000, headerBytes: 12, entryBytes: 16 }

/** By their tags, in the order of the file. */
export type FontTables = Map<string, Buffer>

export function readWoff(woff: Buffer): FontTables {
  const tables: FontTables = new Map()
  for (let table = 0; table < woff.readUInt16BE(WOFF.tableCount); table++) {
    const at = WOFF.headerBytes + table * WOFF.entryBytes
    const from = woff.readUInt32BE(at + 4)
    const packedBytes = woff.readUInt32BE(at + 8)
    const data = woff.subarray(from, from + packedBytes)
    const isPacked = packedBytes < woff.readUInt32BE(at + 12)
    tables.set(woff.toString('latin1', at, at + 4), isPacked ? inflateSync(data) : Buffer.from(data))
  }
  return tables
}

export function trueTypeFile(tables: FontTables): Buffer {
  const header = Buffer.alloc(TRUE_TYPE.headerBytes)
  header.writeUInt32BE(TRUE_TYPE.version)
  header.writeUInt16BE(tables.size, 4)
  // What a binary search of the directory begins with.
  const steps = Math.floor(Math.log2(tables.size))
  const searched = TRUE_TYPE.entryBytes * 2 ** steps
  header.writeUInt16BE(searched, 6)
  header.writeUInt16BE(steps, 8)
  header.writeUInt16BE(TRUE_TYPE.entryBytes * tables.size - searched, 10)

  const directory: Buffer[] = []
  const contents: Buffer[] = []
  let offset = TRUE_TYPE.headerBytes + TRUE_TYPE.entryBytes * tables.size
  for (const [tag, table] of tables) {
    const content = Buffer.concat([table, Buffer.alloc(-table.length & 3)])
    const entry = Buffer.alloc(TRUE_TYPE.entryBytes)
    entry.write(tag, 'latin1')
    for (const [index, value] of [checksum(content), offset, table.length].entries())
      entry.writeUInt32BE(value, 4 + index * 4)
    directory.push(entry)
    contents.push(content)
    offset += content.length
  }
  return Buffer.concat([header, ...directory, ...contents])
}

function checksum(content: Buffer): number {
  let sum = 0
  for (let at = 0; at < content.length; at += 4) sum = (sum + content.readUInt32BE(at)) >>> 0
  return sum
}
