/*
 * Checks placeMenu as plain arithmetic, with no page to lay out. The table opens one menu at
 * buttons and points in a fixed window and compares both its place and the corner it grows from.
 */
import { expect, test } from 'vitest'
import { placeMenu } from './placement.ts'

const MENU = { width: 200, height: 300 }
const WINDOW = { width: 1000, height: 700 }

const buttonAt = (left: number, top: number) => ({
  button: { left, right: left + 40, top, bottom: top + 40 },
})

// With a gap of 6, a button ending at 140 puts the menu at 146; near the bottom it goes above, to
// 640 - 6 - 300 = 334.
test.each([
  ['a button', buttonAt(100, 100), false, 100, 146, 'left top'],
  ['a button, right to left', buttonAt(500, 100), true, 340, 146, 'right top'],
  ['a button at the end of the line', buttonAt(950, 100), false, 790, 146, 'right top'],
  ['a button at the end of the line, right to left', buttonAt(10, 100), true, 10, 146, 'left top'],
  ['a button at the bottom', buttonAt(100, 640), false, 100, 334, 'left bottom'],
  ['a point', { x: 50, y: 60 }, false, 50, 60, 'left top'],
  ['a point, right to left', { x: 500, y: 60 }, true, 300, 60, 'right top'],
  ['a point in the bottom right corner', { x: 990, y: 690 }, false, 790, 390, 'right bottom'],
  ['a point in the bottom left corner, right to left', { x: 20, y: 690 }, true, 20, 390, 'left bottom'],
])('a menu opened at %s stands inside the window', (_, at, rightToLeft, left, top, origin) => {
  expect(placeMenu(at, MENU, WINDOW, rightToLeft)).toEqual({ left, top, origin })
})

// The far limit is 700 - 8 - 900 = -208, so the margin of 8 wins.
test('a menu higher than the window begins at its top', () => {
  const { top } = placeMenu(buttonAt(100, 300), { width: 200, height: 900 }, WINDOW, false)
  expect(top).toBe(8)
})
