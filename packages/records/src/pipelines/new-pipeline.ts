import { oneOf } from '../core/shape.ts'
import type { PipelineFormat } from '../posts/pipeline-format.ts'

/** What a Pipeline's Posts are made from. */
export const PIPELINE_MADE_FROM = ['recipe', 'clips'] as const
export type PipelineMadeFrom = (typeof PIPELINE_MADE_FROM)[number]
export const isPipelineMadeFrom = oneOf(PIPELINE_MADE_FROM)

export const MADE_FROM_NAMES: Readonly<Record<PipelineMadeFrom, string>> = {
  recipe: 'Steps',
  clips: 'Clips from Snipwell',
}
/** The other name that the first one goes by. */
export const STEPS_ALSO_CALLED = 'a Recipe'

export const CLIPS_NOT_MANUAL_LINE =
  'A Pipeline made from Clips is Approve first or Autopilot. Its Posts are made from Clips, so nobody makes one by hand.'
export const CLIPS_REEL_ONLY_LINE = 'Only a Reel Pipeline can be made from Clips.'

/** Whether a new Pipeline is asked what it is made from; only a Reel can be made from Clips. */
export function asksMadeFrom(format: PipelineFormat): boolean {
  return format === 'reel'
}
