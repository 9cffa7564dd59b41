import type { PictureSize } from './post-pictures.ts'

/** The most of a file that is read to find its picture's size. */
export const JPEG_HEAD_BYTES = 256 * 1024

const MARK = 0xff
const START_OF_IMAGE = 0xd8
const END_OF_IMAGE = 0xd9
const START_OF_SCAN = 0xda
/** Tables whose marks lie among those of the frame headers. */
const TABLES = [0xc4, 0xc8, 0xcc]

/** The size that the start of a JPEG tells; `undefined` when it is none or tells too late. */
export function readJpegSize(bytes: Uint8Array): PictureSize | undefined {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  if (bytes.length < 4 || bytes[0] !== MARK || bytes[1] !== START_OF_IMAGE) return undefined
  let place = 2
  while (place + 4 <= bytes.length) {
    if (bytes[place] !== MARK) return undefined
    const mark = view.getUint8(place + 1)
    if (mark === MARK) place += 1
    else if (standsAlone(mark)) place += 2
    else if (mark === END_OF_IMAGE || mark === START_OF_SCAN) return undefined
    else {
      const length = view.getUint16(place + 2)
      if (length < 2) return undefined
      if (isFrameHeader(mark)) return frameSize(view, place)
      place += 2 + length
    }
  }
  return undefined
}

function standsAlone(mark: number): boolean {
  return mark === 0x01 || (mark >= 0xd0 && mark <= START_OF_IMAGE)
}

function isFrameHeader(mark: number): boolean {
  return mark >= 0xc0 && mark <= 0xcf && !TABLES.includes(mark)
}

function frameSize(view: DataView, place: number): PictureSize | undefined {
  if (place + 9 > view.byteLength) return undefined
  const height = view.getUint16(place + 5)
  const width = view.getUint16(place + 7)
  return width > 0 && height > 0 ? { width, height } : undefined
}
