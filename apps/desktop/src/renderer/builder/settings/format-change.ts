import { clamp } from '@vellora/records/core/clamp.ts'
import type { PipelineState } from '@vellora/records/pipelines/pipeline.ts'
import { type FormatSettings, PICTURES } from '@vellora/records/posts/pipeline-format.ts'
import type { PicturesMade } from '@vellora/records/steps/pictures-made.ts'

export type PictureRange = Pick<FormatSettings, 'picturesFrom' | 'picturesTo'>

/** The test Post was made in the Format, so only a draft can change it. */
export function formatFixedIn(state: PipelineState): boolean {
  return state !== 'draft'
}

/** Moves one bound; it pushes the other one along rather than cross it. */
export function steppedRange(
  range: PictureRange,
  bound: keyof PictureRange,
  step: number,
  { min, max }: PicturesMade = PICTURES,
): PictureRange {
  const count = clamp(range[bound] + step, min, max)
  return bound === 'picturesFrom'
    ? { picturesFrom: count, picturesTo: Math.max(count, range.picturesTo) }
    : { picturesFrom: Math.min(count, range.picturesFrom), picturesTo: count }
}

export function sameRange(one: PictureRange, other: PictureRange): boolean {
  return one.picturesFrom === other.picturesFrom && one.picturesTo === other.picturesTo
}
