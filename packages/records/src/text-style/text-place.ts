import { clamp } from '../core/clamp.ts'
import { isNumber, isRecord } from '../core/parsed.ts'
import { milliseconds } from '../core/rounding.ts'

/** Where a Post's words lie: the centre and the size of a box, as shares of the frame. */
export type TextBox = {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

/** The part of the frame that no platform covers with buttons of its own. */
export const TEXT_BOX_SAFE = { left: 0.08, right: 0.92, top: 0.12, bottom: 0.76 } as const
export const TEXT_BOX_MIN = { width: 0.4, height: 0.1 } as const
export const TEXT_BOX_KEYS = ['x', 'y', 'width', 'height'] as const

/** More than a rounding, less than a person can see. */
const SAME_PLACE = 0.0015

/** The nearest box that is large enough and lies in the safe part of the frame. */
export function keptInside(box: TextBox): TextBox {
  const { left, right, top, bottom } = TEXT_BOX_SAFE
  const width = clamp(box.width, TEXT_BOX_MIN.width, right - left)
  const height = clamp(box.height, TEXT_BOX_MIN.height, bottom - top)
  return {
    x: milliseconds(clamp(box.x, left + width / 2, right - width / 2)),
    y: milliseconds(clamp(box.y, top + height / 2, bottom - height / 2)),
    width: milliseconds(width),
    height: milliseconds(height),
  }
}

/** Whether a value is a box that lies in the safe part already. */
export function isTextBox(value: unknown): value is TextBox {
  if (!isRecord(value) || Object.keys(value).length !== TEXT_BOX_KEYS.length) return false
  const { x, y, width, height } = value
  if (!isNumber(x) || !isNumber(y) || !isNumber(width) || !isNumber(height)) return false
  const box = { x, y, width, height }
  const kept = keptInside(box)
  return TEXT_BOX_KEYS.every(key => Math.abs(kept[key] - box[key]) <= SAME_PLACE)
}

/** The pixels that a box covers in a frame. */
export function textBoxArea(
  box: TextBox,
  frameWidth: number,
  frameHeight: number,
): { readonly left: number; readonly right: number; readonly top: number; readonly bottom: number } {
  const { x, y, width, height } = keptInside(box)
  return {
    left: (x - width / 2) * frameWidth,
    right: (x + width / 2) * frameWidth,
    top: (y - height / 2) * frameHeight,
    bottom: (y + height / 2) * frameHeight,
  }
}

/** The chosen text move, or one of those that a style allows, by the item's place. */
export function allowedMove<Move extends string>(
  chosen: Move,
  allowed: readonly Move[],
  place: number,
): Move {
  if (allowed.includes(chosen)) return chosen
  return allowed[place % allowed.length] ?? chosen
}
