import { expect, test } from 'vitest'
import { busyTop, cropGrey, findEdges, greyOf, resizeGrey } from './grey-pictures.ts'

const grey = (width: number, pixels: readonly number[]) => ({
  width,
  height: pixels.length / width,
  pixels: Uint8Array.from(pixels),
})

test('colours turn grey by their weights', () => {
  const rgb = Uint8Array.of(255, 0, 0, 0, 255, 0, 0, 0, 255, 255, 255, 255, 10, 200, 30)
  expect(greyOf(rgb, 5, 1)).toEqual(grey(5, [76, 150, 29, 255, 124]))
  expect(() => greyOf(rgb, 2, 2)).toThrow('The picture has 15 bytes, not the 12 of 2×2 RGB.')
})

test.each([
  [grey(4, [0, 100, 200, 255]), 'bicubic', grey(2, [60, 221])],
  [grey(1, [0, 100, 200, 255]), 'bicubic', grey(1, [60, 221])],
  [grey(4, [0, 100, 200, 255]), 'bicubic', grey(8, [0, 17, 71, 126, 178, 219, 247, 255])],
  [grey(3, [10, 20, 30, 40, 50, 60]), 'box', grey(1, [35])],
] as const)('a resize gives exact bytes (%#)', (picture, filter, expected) => {
  expect(resizeGrey(picture, expected.width, expected.height, filter)).toEqual(expected)
})

test('a crop has to lie inside, and edges keep the border', () => {
  const flat = grey(3, Array(9).fill(10))
  expect(() => cropGrey(flat, 1, 0, 3, 1)).toThrow('The crop is not inside the picture.')
  expect(cropGrey(findEdges(flat), 0, 1, 3, 1)).toEqual(grey(3, [10, 0, 10]))
})

test('stripes make a zone busy, and only that zone', () => {
  const painting = grey(
    64,
    Array.from({ length: 64 * 64 }, (_, at) => (at < 64 * 32 && at % 8 < 4 ? 255 : 0)),
  )
  const busy = (y: number) =>
    busyTop(painting, { width: 64, height: 64, zone: { x: 0, y, w: 64, h: 32 }, from: 0.1, full: 0.3 })
  expect([busy(0), busy(32)]).toEqual([1, 0])
})
