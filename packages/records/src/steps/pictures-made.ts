import { SWIPE_PICTURES, SWIPE_PICTURES_ACTION } from '../compositions/pictures/swipe-pictures.ts'
import { clamp } from '../core/clamp.ts'
import { fieldsOf } from '../core/parsed.ts'
import { type FormatSettings, isPictureCount } from '../posts/pipeline-format.ts'
import { isGeneralDrawing } from './fresh-steps.ts'

export type PicturesMade = { readonly min: number; readonly max: number }

type MadeBy = { readonly steps: readonly unknown[]; readonly blueprint?: unknown }

const ONE_PICTURE: PicturesMade = { min: 1, max: 1 }

/** How few and how many pictures the Posts of a Recipe can have. The general Drawing draws as many as its Blueprint has. */
export function picturesMade({ steps, blueprint }: MadeBy): PicturesMade {
  const { pages } = fieldsOf(fieldsOf(blueprint).length)
  if (isPictureCount(pages) && steps.some(isGeneralDrawing)) return { min: pages, max: pages }
  return steps.some(makesCarousel) ? SWIPE_PICTURES : ONE_PICTURE
}

/** The Format as the Recipe keeps to it, whatever was asked for before the Pipeline had one. */
export function formatMade(format: FormatSettings, recipe: MadeBy): FormatSettings {
  const { min, max } = picturesMade(recipe)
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
