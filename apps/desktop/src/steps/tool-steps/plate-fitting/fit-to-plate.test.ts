/*
 * Pins the plate fitting down to single bytes, and the bar cutting at the limits of its shares.
 * The pictures are computed, so the tests need no image files.
 */
import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import { fitToPlate } from './fit-to-plate.ts'
import { withoutBars } from './picture-bars.ts'
import type { RgbPicture } from './picture-resize.ts'

/** A busy pattern with flat bars at its sides. */
function painting(width: number, height: number, left = 0, right = left): RgbPicture {
  // Grey 20 fills the bars. The pattern's larger values wrap modulo 256 when they are stored.
  const rgb = new Uint8Array(width * height * 3).fill(20)
  for (let y = 0; y < height; y++) {
    for (let x = left; x < width - right; x++)
      rgb.set([x * 7 + y * 13, x * y + y * 5, x ^ y], (y * width + x) * 3)
  }
  return { width, height, rgb }
}

// The hashes come from another implementation of the same Lanczos resize and unsharp mask.
test.each([
  ['is enlarged and sharpened', 720, 1280, 0, '18e71378b1197b9e5fdd88820070093c'],
  ['is made smaller and cut', 1200, 2200, 0, '0b969ea01f698202c9596bd8124c5525'],
  ['loses its side bars first', 512, 512, 100, '1e321c7ae930f2c8d3109a9bae2b3030'],
])('a painting that %s gives the same bytes everywhere', (_, width, height, bars, hash) => {
  const { rgb } = fitToPlate(painting(width, height, bars))
  expect(createHash('md5').update(rgb).digest('hex')).toBe(hash)
})

// With 100 columns, the wider bar needs at least 4 and at least 30 must stay. Bars of 36 would
// leave 28, and bars of 50 leave no painted column, so both pictures stay whole.
test.each([
  [4, 1, 95],
  [3, 3, 100],
  [36, 36, 100],
  [50, 50, 100],
])('bars of %i and %i columns leave %i of 100', (left, right, kept) => {
  expect(withoutBars(painting(100, 60, left, right)).width).toBe(kept)
})
