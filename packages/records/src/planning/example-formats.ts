import { SWIPE_PICTURES } from '../compositions/pictures/swipe-pictures.ts'
import type { PipelineFormat } from '../posts/pipeline-format.ts'
import { EXAMPLES, type ExampleId } from '../recipes/examples.ts'

/** The Format that each Example makes. */
export const EXAMPLE_FORMAT: Readonly<Record<ExampleId, PipelineFormat>> = {
  storybook: 'reel',
  lyric_motion: 'reel',
  motion_promo: 'reel',
  quote_picture: 'picture',
  swipe_pictures: 'picture',
  story: 'story',
  kinetic: 'reel',
  launch_film: 'film',
  talking: 'reel',
  footage_line: 'reel',
}

/** The fewest and the most pictures of a Post. */
export type PicturesRange = { readonly from: number; readonly to: number }

export function exampleFitsFormat(example: ExampleId, format: PipelineFormat): boolean {
  return EXAMPLE_FORMAT[example] === format
}

export function examplesForFormat(format: PipelineFormat): readonly ExampleId[] {
  return EXAMPLES.map(({ id }) => id).filter(id => exampleFitsFormat(id, format))
}

/** How many pictures the Posts of an Example have, as near to what was asked as the Example allows. */
export function picturesForExample(example: ExampleId, asked?: PicturesRange): PicturesRange {
  if (example === 'quote_picture') return { from: 1, to: 1 }
  if (example !== 'swipe_pictures') return asked ?? { from: 1, to: 1 }
  if (!asked) return { from: SWIPE_PICTURES.count, to: SWIPE_PICTURES.count }
  const from = Math.max(asked.from, SWIPE_PICTURES.min)
  return { from, to: Math.max(asked.to, from) }
}
