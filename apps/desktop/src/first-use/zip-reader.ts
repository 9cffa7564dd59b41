/*
 * Unpacks zips with Node's own zlib and no other library. extractZip reads the list of files from
 * the end of the archive, turns each entry into a place inside the target folder, and compares the
 * sizes claimed with the free space, all before the first file is written. Then unpackFile takes
 * the entries one at a time, streaming each through inflation and a check of size and checksum to
 * the drive. Reading goes through piecesOf at given positions, so the open file has no shared
 * position to keep in order.
 */
import { createWriteStream } from 'node:fs'
import { chmod, type FileHandle, mkdir, open, writeFile } from 'node:fs/promises'
import { dirname, resolve, sep } from 'node:path'
import { PassThrough } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { constants, crc32, createInflateRaw } from 'node:zlib'
import { remove } from '../files/move-and-remove.ts'
import { bytesFreeOn } from './file-facts.ts'

export type ExtractZipOptions = {
  readonly signal?: AbortSignal
  /** Called with the name of each file that was written. */
  readonly onFile?: (name: string) => void
}

type Entry = {
  readonly name: string
  readonly method: number
  readonly crc: number
  readonly compressedSize: number
  readonly size: number
  /** Where its local header lies. */
  readonly headerAt: number
  /** Only for an entry made on Unix. */
  readonly mode: number | undefined
}

const END_SIGNATURE = Buffer.from('PK\x05\x06', 'latin1')
const END_BYTES = 22
/**
 * The comment's length is a 16-bit number, so the end record starts at most 22 + 65,535 bytes
 * before the end.
 */
const LONGEST_COMMENT = 0xffff
const HEADER_SIGNATURE = 0x02014b50
const HEADER_BYTES = 46
const LOCAL_SIGNATURE = 0x04034b50
const LOCAL_BYTES = 30
const STORED = 0
const DEFLATED = 8
const MADE_ON_UNIX = 3
const FILE_TYPE = 0o170000
const LINK = 0o120000
const PERMISSIONS = 0o777
const PIECE_BYTES = 64 * 1024

const DAMAGED_LIST = "The zip's list of files is damaged."
const ENDS_EARLY = 'The zip ends before it should.'
const OUTSIDE =
  'The zip holds a file that is not meant to go inside the folder it is unpacked to, so Vellora did not unpack it.'

/**
 * Unpacks a plain zip into a folder, which is made. Nothing is written when one of its entries is not fit to be. What
 * a failure leaves behind is the caller's to clear away.
 */
export async function extractZip(
  archive: string,
  folder: string,
  { signal, onFile }: ExtractZipOptions = {},
): Promise<void> {
  const file = await open(archive)
  try {
    // The whole list is gone through before the folder is made, so a link or a bad name in the
    // last entry stops the first one too.
    const entries = (await directoryOf(file)).map(entry => {
      if (((entry.mode ?? 0) & FILE_TYPE) === LINK) {
        throw new Error('The zip holds a link, which Vellora does not unpack.')
      }
      return { entry, place: placeOf(folder, entry.name) }
    })
    await mkdir(folder, { recursive: true })
    // Adds the unpacked sizes that the zip claims; checked later holds each file to its claim.
    const total = entries.reduce((sum, { entry }) => sum + entry.size, 0)
    await checkRoom(folder, total)
    for (const { entry, place } of entries) {
      signal?.throwIfAborted()
      // A zip marks a folder only by the slash at the end of its name. Such an entry has no
      // content to write and is not reported.
      if (/[/\\]$/.test(entry.name)) {
        await mkdir(place, { recursive: true })
        continue
      }
      await unpackFile(file, entry, place, signal)
      onFile?.(entry.name)
    }
  } finally {
    await file.close()
  }
}

async function directoryOf(file: FileHandle): Promise<readonly Entry[]> {
  const { size } = await file.stat()
  const tailBytes = Math.min(size, END_BYTES + LONGEST_COMMENT)
  const tail = await readAt(file, size - tailBytes, tailBytes)
  // Searches backwards, because a comment may follow the record, and starts where 22 bytes still
  // fit: at 78 in a file of 100 bytes. The fields read below therefore lie inside the tail.
  const end = tailBytes < END_BYTES ? -1 : tail.lastIndexOf(END_SIGNATURE, tailBytes - END_BYTES)
  if (end < 0) throw new Error('This is not a zip: its list of files is missing.')

  const count = tail.readUInt16LE(end + 10)
  const bytes = tail.readUInt32LE(end + 12)
  const start = tail.readUInt32LE(end + 16)
  // Fields with all bits set mean that the true numbers stand in a ZIP64 record.
  if (count === 0xffff || bytes === 0xffffffff || start === 0xffffffff) {
    throw new Error('This zip needs ZIP64, which Vellora does not unpack.')
  }
  // Checked before reading, so the buffer made for the list is never larger than the archive.
  if (start + bytes > size) throw new Error(ENDS_EARLY)
  const directory = await readAt(file, start, bytes)
  const entries: Entry[] = []
  let at = 0
  while (entries.length < count) {
    // The length is tested first, since reading a number past the end of a buffer throws an error
    // of its own.
    if (at + HEADER_BYTES > bytes || directory.readUInt32LE(at) !== HEADER_SIGNATURE) {
      throw new Error(DAMAGED_LIST)
    }
    const header = directory.subarray(at)
    entries.push(entryOf(header))
    // A header is followed by its name, extra field and comment, each with its length in the
    // header. With a name of 5 bytes and nothing else, the next one starts 51 bytes on.
    at += HEADER_BYTES + header.readUInt16LE(28) + header.readUInt16LE(30) + header.readUInt16LE(32)
  }
  return entries
}

function entryOf(header: Buffer): Entry {
  const isEncrypted = (header.readUInt16LE(8) & 1) === 1
  if (isEncrypted) throw new Error('This zip is encrypted, which Vellora does not unpack.')
  // The mode is the upper half of the outer attributes, and means something only when byte 5 says
  // the entry was made on Unix.
  return {
    name: header.toString('utf8', HEADER_BYTES, HEADER_BYTES + header.readUInt16LE(28)),
    method: header.readUInt16LE(10),
    crc: header.readUInt32LE(16),
    compressedSize: header.readUInt32LE(20),
    size: header.readUInt32LE(24),
    headerAt: header.readUInt32LE(42),
    mode: header.readUInt8(5) === MADE_ON_UNIX ? header.readUInt16LE(40) : undefined,
  }
}

/** Where an entry goes, whatever system its name was meant for. */
function placeOf(folder: string, name: string): string {
  const path = name.replaceAll('\\', '/')
  const parts = path.split('/')
  // Windows drops the dots and spaces at a name's end.
  const leadsUp = parts.some(part => /^\s*\.\.[. ]*$/.test(part))
  // A colon covers drives such as "C:/out". A part counts as leading up when only dots and spaces
  // follow its two dots: ".. " does, "..a" does not.
  if (path.startsWith('/') || /[:\0]/.test(path) || leadsUp) throw new Error(OUTSIDE)
  const root = resolve(folder)
  const place = resolve(root, ...parts)
  // The separator is added so that "/x/into2" does not pass as lying inside "/x/into". A root such
  // as "/" already ends with one.
  if (place !== root && !place.startsWith(root.endsWith(sep) ? root : root + sep)) throw new Error(OUTSIDE)
  return place
}

/** A small zip can hold more than any drive; no file may be larger than it says, so this bounds them all. */
async function checkRoom(folder: string, needed: number): Promise<void> {
  const free = await bytesFreeOn(folder)
  // When the free space cannot be told, the unpacking goes ahead.
  if (free !== undefined && free < needed) {
    throw new Error(`There is no space left for what the zip holds: ${needed} bytes, and ${free} are free.`)
  }
}

async function unpackFile(
  file: FileHandle,
  entry: Entry,
  place: string,
  signal: AbortSignal | undefined,
): Promise<void> {
  const { name, method, compressedSize, size, headerAt, mode } = entry
  if (method !== STORED && method !== DEFLATED) {
    throw new Error(`The zip's file ${name} is packed in a way Vellora does not unpack.`)
  }
  const header = await readAt(file, headerAt, LOCAL_BYTES)
  if (header.readUInt32LE(0) !== LOCAL_SIGNATURE) throw new Error(DAMAGED_LIST)
  // The local header has name and extra lengths of its own, which can differ from those in the
  // list, so the start of the data is worked out from it.
  const start = headerAt + LOCAL_BYTES + header.readUInt16LE(26) + header.readUInt16LE(28)

  // A zip need not have entries for the folders its files lie in.
  await mkdir(dirname(place), { recursive: true })
  // An earlier unpacking may have left it write-protected.
  await remove(place)
  if (compressedSize === 0 && size === 0) {
    await writeFile(place, '')
  } else {
    // An error or a stop in any part ends the others too, and the write stream is closed with
    // them.
    await pipeline(
      piecesOf(file, start, compressedSize),
      // A cut-off entry gives what it holds, and fails the check.
      method === STORED
        ? new PassThrough()
        : createInflateRaw({ chunkSize: PIECE_BYTES, finishFlush: constants.Z_SYNC_FLUSH }),
      pieces => checked(entry, pieces),
      createWriteStream(place),
      { signal },
    )
  }
  // Drops the file type and special bits: 0o100755 gives 0o755. With 0 the file keeps the system's
  // default. This comes after writing, and a failure to set it does not fail the unpacking.
  const permissions = (mode ?? 0) & PERMISSIONS
  if (permissions > 0) await chmod(place, permissions).catch(() => {})
}

async function* piecesOf(file: FileHandle, start: number, length: number): AsyncGenerator<Buffer> {
  for (let done = 0; done < length; ) {
    // Each piece gets a new buffer, as the one before may still be waiting to be written. It is
    // not cleared first, so only the part that was read may be passed on.
    const piece = Buffer.allocUnsafe(Math.min(PIECE_BYTES, length - done))
    const { bytesRead } = await file.read(piece, 0, piece.length, start + done)
    // The archive's end stops the pieces without an error; readAt and checked notice what is
    // lacking by counting.
    if (bytesRead === 0) return
    done += bytesRead
    yield piece.subarray(0, bytesRead)
  }
}

/** Passes an entry's bytes on, and fails when they are not what the zip says it holds. */
async function* checked(entry: Entry, pieces: AsyncIterable<Buffer>): AsyncGenerator<Buffer> {
  let size = 0
  let crc = 0
  for await (const piece of pieces) {
    size += piece.length
    // Stops before the piece that goes too far is passed on. The size is then already too large,
    // so the comparison below fails.
    if (size > entry.size) break
    // The sum so far goes in with each piece, so the result is that of the whole file.
    crc = crc32(piece, crc)
    yield piece
  }
  if (size !== entry.size || crc !== entry.crc) {
    throw new Error(
      `The zip's file ${entry.name} is damaged: what came out is not what the zip says it holds.`,
    )
  }
}

/** Reads exactly so many bytes. */
async function readAt(file: FileHandle, position: number, length: number): Promise<Buffer> {
  const bytes = Buffer.alloc(length)
  let done = 0
  for await (const piece of piecesOf(file, position, length)) done += piece.copy(bytes, done)
  if (done < length) throw new Error(ENDS_EARLY)
  return bytes
}
