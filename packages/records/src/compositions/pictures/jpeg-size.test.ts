/*
 * Builds small JPEG byte lists by hand and checks that readJpegSize walks their segments to a
 * frame's size, or gives undefined.
 */
import { expect, test } from 'vitest'
import { readJpegSize } from './jpeg-size.ts'

const START = [0xff, 0xd8]
const APPLICATION = [0xff, 0xe0, 0, 4, 1, 2]
const HUFFMAN = [0xff, 0xc4, 0, 9, 0, 1, 1, 1, 1, 1, 1]
/**
 * The length, 11, counts itself but not the two mark bytes. The height, 0x0546 or 1350, comes
 * before the width, 0x0438 or 1080.
 */
const frame = (mark: number) => [0xff, mark, 0, 11, 8, 0x05, 0x46, 0x04, 0x38, 1, 1, 0x11, 0]

test.each([
  ['a baseline picture', [...START, ...APPLICATION, ...frame(0xc0)]],
  ['a progressive picture, its tables first', [...START, ...HUFFMAN, ...frame(0xc2)]],
  ['fill bytes', [...START, 0xff, 0xff, ...frame(0xc0)]],
])('reads the size of %s', (_, bytes) => {
  expect(readJpegSize(Uint8Array.from(bytes))).toEqual({ width: 1080, height: 1350 })
})

// The scan has a whole frame after it, which must not be reached. The cut frame keeps 8 bytes, and
// reading a size takes 9.
test.each([
  ['nothing', []],
  ['another kind of file', [0x89, 0x50, 0x4e, 0x47, 0x0d]],
  ['a scan before any frame', [...START, 0xff, 0xda, 0, 4, 0, 0, ...frame(0xc0)]],
  ['a frame cut off', [...START, ...frame(0xc0).slice(0, 8)]],
  ['a frame without height', [...START, 0xff, 0xc0, 0, 11, 8, 0, 0, 4, 0x38, 1]],
  ['a part without length', [...START, 0xff, 0xe0, 0, 0, ...frame(0xc0)]],
])('finds no size in %s', (_, bytes) => {
  expect(readJpegSize(Uint8Array.from(bytes))).toBe(undefined)
})
