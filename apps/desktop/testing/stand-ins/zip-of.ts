/*
 * Builds a zip in memory, byte by byte, so that tests can also make entries whose stated facts
 * differ from their contents. Each entry adds a bare local header, its name and its data to one
 * list, and a full header to another. The second list follows the files as the directory, and the
 * end record says where it starts.
 */
import { crc32, deflateRawSync } from 'node:zlib'

export type Packed = {
  readonly name: string
  readonly text?: string
  readonly mode?: number
  readonly isEncrypted?: true
  readonly method?: number
  /** What the zip says of the entry, in place of the truth. */
  readonly claimed?: { readonly size?: number; readonly crc?: number; readonly packedSize?: number }
}

/** A zip as other programs write it: deflated entries, and their facts only in the list at its end. */
export function zipOf(...entries: readonly Packed[]): Buffer {
  const files: Buffer[] = []
  const list: Buffer[] = []
  let at = 0
  for (const { name, text = '', mode, isEncrypted, method = 8, claimed = {} } of entries) {
    // Only method 8 deflates; another method is written down while the bytes stay as they are.
    // Empty text stays at zero bytes.
    const data = method === 8 && text ? deflateRawSync(text) : Buffer.from(text)
    const nameBytes = Buffer.from(name)
    const local = Buffer.alloc(30)
    local.writeUInt32LE(0x04034b50, 0)
    local.writeUInt16LE(nameBytes.length, 26)
    const header = Buffer.alloc(46)
    header.writeUInt32LE(0x02014b50, 0)
    // The 3 marks a Unix origin, which gives the mode in the attributes' upper half its meaning.
    header.writeUInt8(mode === undefined ? 0 : 3, 5)
    // Sets just the flag; the data itself stays readable.
    header.writeUInt16LE(isEncrypted ? 1 : 0, 8)
    header.writeUInt16LE(method, 10)
    header.writeUInt32LE(claimed.crc ?? crc32(text), 16)
    header.writeUInt32LE(claimed.packedSize ?? data.length, 20)
    header.writeUInt32LE(claimed.size ?? Buffer.byteLength(text), 24)
    header.writeUInt16LE(nameBytes.length, 28)
    header.writeUInt16LE(mode ?? 0, 40)
    header.writeUInt32LE(at, 42)
    files.push(local, nameBytes, data)
    list.push(header, nameBytes)
    // Counts from the true length, not the claimed one, so offsets stay right: a 5-byte name with
    // 10 bytes of data puts the next entry at 45.
    at += 30 + nameBytes.length + data.length
  }
  const directory = Buffer.concat(list)
  const end = Buffer.alloc(22)
  end.writeUInt32LE(0x06054b50, 0)
  end.writeUInt16LE(entries.length, 10)
  end.writeUInt32LE(directory.length, 12)
  end.writeUInt32LE(at, 16)
  return Buffer.concat([...files, directory, end, Buffer.from('a comment')])
}
