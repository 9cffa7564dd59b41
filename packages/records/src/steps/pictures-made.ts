import { SWIPE_PICTURES, SWIPE_PICTURES_ACTION } from '../compositions/pictures/swipe-pictures.ts'
import { clamp } from '../core/clamp.ts'
import { fieldsOf } from '../core/parsed.ts'
import type { FormatSettings } from '../posts/pipeline-format.ts'

export type PicturesMade = { readonly min: number; readonly max: number }

const ONE_PICTURE: PicturesMade = { min: 1, max: 1 }

/** How few and how many pictures the Posts of a Recipe can have. */
export function picturesMade(steps: readonly unknown[]): PicturesMade {
  return steps.some(makesCarousel) ? SWIPE_PICTURES : ONE_PICTURE
}

/** The Format as the Recipe keeps to it, whatever was asked for before the Pipeline had one. */
export function formatMade(format: FormatSettings, steps: readonly unknown[]): FormatSettings {
  const { min, max } = picturesMade(steps)
  const held = (count: number) => clamp(count, min, max)
  return format.format === 'picture'
    ? { ...format, picturesFrom: held(format.picturesFrom), picturesTo: held(format.picturesTo) }
    : format
}

/** By Vellora itself, or by a tool that it can stand in for. */
function makesCarousel(step: unknown): boolean {
  const { action, standIn } = fieldsOf(fieldsOf(step).settings)
  return [action, fieldsOf(standIn).action].includes(SWIPE_PICTURES_ACTION)
}
