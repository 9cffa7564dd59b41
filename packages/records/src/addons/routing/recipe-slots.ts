import type { ExampleId } from '../../recipes/examples.ts'
import type { Step } from '../../recipes/recipe.ts'
import type { AddonEntry, AddonStep } from '../addon-entry.ts'
import type { ToolCost } from '../tool-cost.ts'
import type { StepTool } from './step-tools.ts'

/** The outside tools that the Examples' own steps use. */
type OwnTool = 'elevenlabs' | 'higgsfield'

/** A step of an Example that an outside tool makes, and that another tool may make in its place. */
export type ToolSlot = {
  readonly stepId: string
  readonly step: Extract<AddonStep, 'voice' | 'pictures' | 'music_and_sound'>
  readonly own: OwnTool
}

type SlotSteps = readonly Pick<Step, 'id' | 'tool'>[]

export const VOICE_SLOT: ToolSlot = { stepId: 'voice', step: 'voice', own: 'elevenlabs' }
export const PLATES_SLOT: ToolSlot = { stepId: 'plates', step: 'pictures', own: 'higgsfield' }
export const MUSIC_SLOT: ToolSlot = { stepId: 'music', step: 'music_and_sound', own: 'elevenlabs' }

export const RECIPE_SLOTS: Readonly<Record<ExampleId, readonly ToolSlot[]>> = {
  storybook: [VOICE_SLOT, PLATES_SLOT, MUSIC_SLOT],
  lyric_motion: [],
  footage_line: [],
  motion_promo: [VOICE_SLOT, MUSIC_SLOT],
  quote_picture: [],
  swipe_pictures: [],
  story: [],
  kinetic: [],
  launch_film: [],
  talking: [],
}

export const OWN_TOOL: Readonly<Record<OwnTool, { readonly name: string; readonly cost: ToolCost }>> = {
  elevenlabs: { name: 'ElevenLabs', cost: 'paid' },
  higgsfield: { name: 'Higgsfield', cost: 'paid' },
}

/** The action of the step that each slot's own tool makes. */
export const OWN_ACTION: Readonly<Record<ToolSlot['step'], string>> = {
  voice: 'text_to_speech',
  music_and_sound: 'compose_music',
  pictures: 'plates',
}

/** The tools that the making of a Post can use in place of a slot's own, and what for. */
export const RUNNER_MAKES: ReadonlyMap<string, readonly AddonStep[]> = new Map<string, readonly AddonStep[]>([
  ['elevenlabs', ['voice', 'music_and_sound']],
  ['kokoro', ['voice']],
  ['chatterbox', ['voice']],
  ['higgsfield', ['pictures']],
  ['stand-in:library-pictures', ['pictures']],
  ['stand-in:library-pictures-moving', ['video_clips']],
  ['stand-in:library-music', ['music_and_sound']],
])

const RUNNER_NOT_HEBREW: readonly string[] = ['kokoro']

/** An Example's tool slots, without those that Grok paints in the given steps. */
export function slotsOf(example: ExampleId, steps: SlotSteps = []): readonly ToolSlot[] {
  return RECIPE_SLOTS[example].filter(({ stepId }) => !grokPaints(stepId, steps))
}

export function grokPaints(stepId: string, steps: SlotSteps): boolean {
  return steps.some(({ id, tool }) => id === stepId && tool === 'grok')
}

/** The tool that makes a slot's step: the saved one where the making can use it, else the slot's own. */
export function madeWith(slot: ToolSlot, { tool, need }: Pick<StepTool, 'tool' | 'need'>): string {
  const isMade = canRunnerMake(tool, slot.step) && !(need.hebrew && RUNNER_NOT_HEBREW.includes(tool))
  return isMade ? tool : slot.own
}

export function canRunnerMake(toolId: string, step: AddonStep): boolean {
  return RUNNER_MAKES.get(toolId)?.includes(step) ?? false
}

/** The catalogue, cut to what the making of a Post can use. */
export function runnerCatalogue(entries: readonly AddonEntry[]): readonly AddonEntry[] {
  return entries
    .map(entry => ({ ...entry, steps: entry.steps.filter(({ step }) => canRunnerMake(entry.id, step)) }))
    .filter(({ steps }) => steps.length > 0)
}
