/*
 * Builds HTTP answers as plain values for a page's HTML, for files on disk and for scripts fetched
 * from the network. For a file, the size is read first, then `partToAnswer` turns the range header
 * into a status with two ends, and `readServedPart` reads just those bytes. An answer to a range
 * holds at most 4 MiB by default, so a client has to ask again for the rest.
 */
import { open, stat } from 'node:fs/promises'
import { extname } from 'node:path'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { WordedError } from '../../base/worded-error.ts'

/** Both ends are included. */
export type ServedPart = { readonly status: 200 | 206; readonly start: number; readonly end: number }

export type Served = {
  readonly status: number
  readonly headers: Readonly<Record<string, string>>
  readonly body: Buffer
}

const LARGEST_ANSWER_BYTES = 4 * 1024 * 1024
const FETCH_TIMEOUT_MS = 15_000

const TYPES = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
  '.gif': 'image/gif',
  '.svg': 'image/svg+xml',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.ttf': 'font/ttf',
  '.mp4': 'video/mp4',
}

export function servedPage(html: string): Served {
  return { status: 200, headers: { 'Content-Type': TYPES['.html'] }, body: Buffer.from(html) }
}

/** The answer for a file on disk that the page knows as `path`; `undefined` when the file is not there. */
export async function servedFile(path: string, file: string, range?: string): Promise<Served | undefined> {
  // Whatever makes `stat` fail, the file counts as not being there.
  const size = (await stat(file).catch(() => undefined))?.size
  if (size === undefined) return undefined
  const part = partToAnswer(size, range)
  if (!part) return { status: 416, headers: { 'Content-Range': `bytes */${size}` }, body: Buffer.alloc(0) }
  const { status, start, end } = part
  const body = await readServedPart(file, start, end)
  // The lengths count the bytes that were really read, so they stay true if the file became
  // shorter after `stat`.
  const headers = {
    'Content-Type': ownValue(TYPES, extname(path).toLowerCase()) ?? 'application/octet-stream',
    'Accept-Ranges': 'bytes',
    'Content-Length': String(body.length),
    ...(status === 206 && { 'Content-Range': `bytes ${start}-${start + body.length - 1}/${size}` }),
  }
  return { status, headers, body }
}

/** A script from the network, for a page that has none. */
export async function servedScript(address: string): Promise<Served> {
  const answer = await fetch(address, { signal: AbortSignal.timeout(FETCH_TIMEOUT_MS) })
  if (!answer.ok)
    throw new WordedError(
      sentence('{address} was answered with {status}.', { address, status: answer.status }),
    )
  const headers = { 'Content-Type': TYPES['.js'], 'Access-Control-Allow-Origin': '*' }
  return { status: 200, headers, body: Buffer.from(await answer.arrayBuffer()) }
}

/** Returns `undefined` for a range that lies outside the file. */
export function partToAnswer(
  size: number,
  range = '',
  largest = LARGEST_ANSWER_BYTES,
): ServedPart | undefined {
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(range.trim()) ?? []
  // No header, a suffix such as `bytes=-500` and a list of ranges all end here: the whole file,
  // without the size limit.
  if (from === undefined) return { status: 200, start: 0, end: size - 1 }
  const start = Number(from)
  // An open end counts as `size` and is then cut to the last byte. For 10,485,760 bytes,
  // `bytes=0-` gives 10,485,759 here, and the limit below brings the end to 4,194,303.
  const last = Math.min(to ? Number(to) : size, size - 1)
  // A start past the last byte and a reversed range such as 100-50 both give `last < start`, which
  // `servedFile` answers with 416.
  return last < start ? undefined : { status: 206, start, end: Math.min(last, start + largest - 1) }
}

export async function readServedPart(file: string, start: number, end: number): Promise<Buffer> {
  const handle = await open(file)
  try {
    const { buffer, bytesRead } = await handle.read({
      buffer: Buffer.alloc(end - start + 1),
      position: start,
    })
    // A read may fill less than the buffer; the zeros after the bytes read must not be served.
    return buffer.subarray(0, bytesRead)
  } finally {
    await handle.close()
  }
}
