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

test.each([
  ['bottom', { x: 0.6, y: 0.9, w: 0.4, h: 0.1 }, 99, 60],
  ['top', { x: 0, y: 0, w: 0.4, h: 0.1 }, 0, 200],
])('a signature at the %s edge takes nothing of the opposite one', (_, box, at, level) => {
  const skyAndGround = picture((_x, y) => (y < 5 ? 200 : 60))
  const holes = Array.from({ length: 100 }, (_value, index) => {
    const [x, y] = [(index % 10) / 10, Math.floor(index / 10) / 10]
    return Number(x >= box.x && x < box.x + box.w && y >= box.y && y < box.y + box.h)
  })
  expect(pullPush(skyAndGround, holes, 10, 10)[at * 3]).toBeCloseTo(level, 0)
})

test('the grain is the same every time', () => {
  expect(normals(7)()).toBeCloseTo(0.142, 3)
})
