import { createHash } from 'node:crypto'

/** By which the online service knows a JPEG. */
const JPEG_START = Buffer.from([0xff, 0xd8, 0xff])

export function md5Of(bytes: Uint8Array): string {
  return createHash('md5').update(bytes).digest('hex')
}

/** The cover of a video names it. */
export function coverOf(video: Uint8Array): Buffer {
  return Buffer.concat([JPEG_START, Buffer.from(md5Of(video))])
}
