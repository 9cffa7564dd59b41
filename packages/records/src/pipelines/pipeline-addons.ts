import { isText } from '../core/parsed.ts'
import type { Step } from '../recipes/recipe.ts'
import { TRANSCRIBE_ACTION } from '../steps/transcribe-step.ts'
import type { PipelineState } from './pipeline.ts'

/** The Add-ons that a Pipeline's Recipe uses. */
export type PipelineAddons = {
  readonly pipelineName: string
  readonly state: PipelineState
  readonly addons: readonly string[]
}

type UsingStep = Pick<Step, 'kind' | 'tool' | 'settings'>

/** The outside tools that are Add-ons themselves. */
const ADDON_TOOLS: readonly (string | undefined)[] = ['elevenlabs', 'higgsfield', 'canva']

/** The Add-ons that a Recipe's steps use, each once, in the order of their first use. */
export function addonsUsedBy(steps: readonly UsingStep[]): readonly string[] {
  return [...new Set(steps.map(addonOf).filter(isText))]
}

/** The names of the Pipelines that an Add-on is still needed for. */
export function pipelinesUsing(addonId: string, pipelines: readonly PipelineAddons[]): readonly string[] {
  return pipelines
    .filter(({ state, addons }) => state !== 'ended' && addons.includes(addonId))
    .map(({ pipelineName }) => pipelineName)
}

function addonOf({ kind, tool, settings }: UsingStep): string | undefined {
  if (kind === 'tool') return ADDON_TOOLS.includes(tool) ? tool : undefined
  if (kind === 'ai') return settings.hyperframesPage === true ? 'hyperframes' : undefined
  if (kind !== 'built_in') return undefined
  if (isText(settings.addon)) return settings.addon
  return settings.action === TRANSCRIBE_ACTION ? 'transcriber' : undefined
}
