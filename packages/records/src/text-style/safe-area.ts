import { fieldsOf, isNumber } from '../core/parsed.ts'
import { t } from '../core/words.ts'

/** A video's frame. */
export type FrameSize = { readonly width: number; readonly height: number; readonly fps: number }

/** The part of a frame, in pixels, that no app's own buttons and texts cover. */
export type SafeArea = {
  readonly left: number
  readonly right: number
  readonly top: number
  readonly bottom: number
}

/** Reads a safe area out of the settings that the problem calls `where`. */
export function readSafeArea(area: unknown, where: string, problems: string[]): SafeArea | undefined {
  const { left, right, top, bottom } = fieldsOf(area)
  if (!isNumber(left) || !isNumber(right) || !isNumber(top) || !isNumber(bottom)) {
    problems.push(t('has SAFE missing or not left, right, top and bottom numbers in {where}.', { where }))
    return undefined
  }
  if (left >= right || top >= bottom) {
    problems.push(
      t('has SAFE in {where} with its left after its right or its top below its bottom.', { where }),
    )
    return undefined
  }
  return { left, right, top, bottom }
}
