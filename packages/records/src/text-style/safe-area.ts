import { isNumber } from '../core/parsed.ts'
import { type Read, readerOf } from '../core/shape.ts'
import { t } from '../core/words.ts'

/** The size and the frame rate of a video. */
export type VideoSize = { readonly width: number; readonly height: number; readonly fps: number }

export const readEdges = readerOf({ left: isNumber, right: isNumber, top: isNumber, bottom: isNumber })
/** The part of a frame, in pixels, that no app's own buttons and texts cover. */
export type SafeArea = Read<typeof readEdges>

/** Reads a safe area out of the settings that the problem calls `where`. */
export function readSafeArea(area: unknown, where: string, problems: string[]): SafeArea | undefined {
  const safe = readEdges(area)
  if (!safe) {
    problems.push(t('has SAFE missing or not left, right, top and bottom numbers in {where}.', { where }))
    return undefined
  }
  if (safe.left >= safe.right || safe.top >= safe.bottom) {
    problems.push(
      t('has SAFE in {where} with its left after its right or its top below its bottom.', { where }),
    )
    return undefined
  }
  return safe
}
