import { expect, test } from 'vitest'
import { coverPainting, normals, pullPush } from './cover-fill.ts'

const BOX = { x: 0.5, y: 0.4, w: 0.25, h: 0.2 }

function picture(levelAt: (x: number, y: number) => number): Uint8Array {
  return Uint8Array.from({ length: 300 }, (_, at) => levelAt(Math.floor(at / 3) % 10, Math.floor(at / 30)))
}

test('a mark on a flat colour disappears, up to and with the column that its box ends at', () => {
  const marked = picture((x, y) => (x >= 5 && x <= 8 && y >= 4 && y <= 6 ? 0 : 128))
  expect(coverPainting(marked, 10, 10, [BOX], 1)).toEqual(picture(() => 128))
  expect(coverPainting(marked, 10, 10, [], 1)).toBe(marked)
})

test('a patch is grainy where the picture is, and nothing beyond its feather changes', () => {
  const chequered = picture((x, y) => ((x + y) % 2) * 200)
  const painted = coverPainting(chequered, 10, 10, [BOX], 2)
  const [red, green, blue] = painted.subarray((5 * 10 + 6) * 3)
  expect(new Set([red, green, blue]).size).toBeGreaterThan(1)
  expect(painted.subarray(0, 90)).toEqual(chequered.subarray(0, 90))
})

test('a hole on the top row takes its neighbour above from the bottom row', () => {
  const colours = Array.from({ length: 48 }, (_, at) => (at < 24 ? 100 : 200))
  const holes = Array.from({ length: 16 }, (_, at) => Number(at === 0))
  expect(pullPush(colours, holes, 4, 4)[0]).toBe(120)
})

test('the grain is the same every time', () => {
  expect(normals(7)()).toBeCloseTo(0.142, 3)
})
