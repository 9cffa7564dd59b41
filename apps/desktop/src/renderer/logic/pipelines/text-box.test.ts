import { expect, test } from 'vitest'
import { moveTextBox } from './text-box.ts'

test.each([
  ['e', 0.2, 0, [0.56, 0.3, 0.72, 0.2]],
  ['w', 0.3, 0, [0.6, 0.3, 0.4, 0.2]],
  ['n', 0, -0.5, [0.5, 0.26, 0.6, 0.28]],
  ['s', 0, 1, [0.5, 0.48, 0.6, 0.56]],
  ['se', -0.5, -0.5, [0.4, 0.25, 0.4, 0.1]],
  ['nw', 0.05, 0.05, [0.525, 0.325, 0.55, 0.15]],
  ['move', -0.5, 0.7, [0.38, 0.66, 0.6, 0.2]],
])(
  'the grip %s dragged by %d, %d stops at the safe area and the least size',
  (grip, dx, dy, [x, y, width, height]) => {
    expect(moveTextBox({ x: 0.5, y: 0.3, width: 0.6, height: 0.2 }, grip, dx, dy)).toEqual({
      x,
      y,
      width,
      height,
    })
  },
)
