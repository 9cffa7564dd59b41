/*
 * Walks the file from box to box until it meets `moov`, loads that box alone, and walks its
 * children to `mvhd`, where duration divided by time scale gives the seconds. A malformed box or a
 * failed read ends as `undefined`.
 */
import { type FileHandle, open } from 'node:fs/promises'
import { milliseconds } from '@vellora/records/core/rounding.ts'

const MOOV_MAX = 64 * 1024 * 1024
const BOXES_MAX = 10_000
const FIRST_BOXES = ['ftyp', 'moov', 'wide', 'free', 'mdat']

/** The length of an MP4 or QuickTime file from its movie header, without FFmpeg. `undefined` for anything else. */
export async function movieSeconds(path: string): Promise<number | undefined> {
  let file: FileHandle | undefined
  try {
    file = await open(path)
    const movie = await movieBox(file)
    return movie && mvhdSeconds(movie)
  } catch {
    return undefined
  } finally {
    await file?.close().catch(() => {})
  }
}

function mvhdSeconds(movie: Buffer): number | undefined {
  for (let at = 0; at + 8 <= movie.length; ) {
    const size = movie.readUInt32BE(at)
    if (size < 8 || at + size > movie.length) return undefined
    if (typeAt(movie, at) === 'mvhd') return headerSeconds(movie.subarray(at + 8, at + size))
    at += size
  }
  return undefined
}

async function movieBox(file: FileHandle): Promise<Buffer | undefined> {
  const { size: end } = await file.stat()
  for (let at = 0, boxes = 0; boxes < BOXES_MAX && at + 8 <= end; boxes++) {
    const head = await bytesAt(file, at, 16)
    const [shortSize, type] = [head.readUInt32BE(0), typeAt(head, 0)]
    const header = shortSize === 1 ? 16 : 8
    // Size 1 means that a 64-bit size follows the type; 0 means the box runs to the file's end, so
    // at 1000 of 5000 bytes it is 4000.
    const size = shortSize === 1 ? Number(head.readBigUInt64BE(8)) : shortSize || end - at
    // A size below its own header could keep `at` from moving on.
    if (size < header || at + size > end || (at === 0 && !FIRST_BOXES.includes(type))) return undefined
    if (type === 'moov')
      return size - header > MOOV_MAX ? undefined : bytesAt(file, at + header, size - header)
    at += size
  }
  return undefined
}

/** Throws for a header that is too short for its fields. */
function headerSeconds(header: Buffer): number | undefined {
  // Version 1 has 64-bit times, which shifts both fields. Scale 600 and duration 900 make 1.5
  // seconds.
  const [scale, duration] =
    header[0] === 1
      ? [header.readUInt32BE(20), Number(header.readBigUInt64BE(24))]
      : [header.readUInt32BE(12), header.readUInt32BE(16)]
  return scale > 0 && duration > 0 ? milliseconds(duration / scale) : undefined
}

async function bytesAt(file: FileHandle, position: number, length: number): Promise<Buffer> {
  // Near the file's end fewer bytes may come back, so the slice drops the unread zeros.
  const { buffer, bytesRead } = await file.read({ buffer: Buffer.alloc(length), position })
  return buffer.subarray(0, bytesRead)
}

function typeAt(bytes: Buffer, box: number): string {
  return bytes.toString('latin1', box + 4, box + 8)
}
