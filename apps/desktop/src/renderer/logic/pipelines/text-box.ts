import { clamp } from '@vellora/records/core/clamp.ts'
import {
  keptInside,
  TEXT_BOX_MIN,
  TEXT_BOX_SAFE,
  type TextBox,
} from '@vellora/records/text-style/text-place.ts'

/**
 * The box after a drag or a key press. `grip` is "move", or the letters (n, s, e, w) of the sides that move;
 * `dx` and `dy` are shares of the frame, measured from where the edit began.
 */
export function moveTextBox(box: TextBox, grip: string, dx: number, dy: number): TextBox {
  if (grip === 'move') return keptInside({ ...box, x: box.x + dx, y: box.y + dy })
  const { width, height } = TEXT_BOX_MIN
  let [left, right] = [box.x - box.width / 2, box.x + box.width / 2]
  let [top, bottom] = [box.y - box.height / 2, box.y + box.height / 2]
  if (grip.includes('w')) left = clamp(left + dx, TEXT_BOX_SAFE.left, right - width)
  if (grip.includes('e')) right = clamp(right + dx, left + width, TEXT_BOX_SAFE.right)
  if (grip.includes('n')) top = clamp(top + dy, TEXT_BOX_SAFE.top, bottom - height)
  if (grip.includes('s')) bottom = clamp(bottom + dy, top + height, TEXT_BOX_SAFE.bottom)
  return keptInside({
    x: (left + right) / 2,
    y: (top + bottom) / 2,
    width: right - left,
    height: bottom - top,
  })
}
