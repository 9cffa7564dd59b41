import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { oneOf } from '@vellora/records/core/shape.ts'
import { parseStepSchema, type StepSchema, withFilledText } from '@vellora/records/recipes/answer-schema.ts'
import { prepareIdeaStep } from './idea-step.ts'
import { prepareLayout } from './layout-step.ts'
import { prepareScript, withFilledScript } from './script-step.ts'
import type { ThemeRotation } from './story-calendar.ts'
import type { StoryMemory } from './story-memory.ts'
import type { PreparedTextStep, Settings } from './text-step-settings.ts'
import { prepareVisualScript } from './visual-script-step.ts'

/** The AI steps that write a Raradevir Reel; a step's `storybook` setting says which one it is. */
export const TEXT_STEP_KINDS = ['idea', 'script', 'visual_script', 'layout'] as const
export type TextStepKind = (typeof TEXT_STEP_KINDS)[number]
export const isTextStepKind = oneOf(TEXT_STEP_KINDS)

export type TextStepParts = {
  readonly kind: TextStepKind
  readonly prompt: string
  readonly settings: Settings
  /** What the files hold that the step reads, in their order; for a layout the second is the contact sheet's path. */
  readonly inputs: readonly unknown[]
  readonly memory: StoryMemory
  readonly postId: string
  readonly rotation?: ThemeRotation
}

/** What a step writes beside the AI's answer, and which of that a card of the step does not show. */
type StepWrites = { readonly besides: readonly string[]; readonly copies: readonly string[] }

const FILES_NEEDED: Readonly<Record<TextStepKind, number>> = {
  idea: 0,
  script: 1,
  visual_script: 2,
  layout: 2,
}

const SCRIPT_WRITES = ['narration', 'sentences', 'structure']
const WRITES: Readonly<Record<TextStepKind, StepWrites>> = {
  idea: { besides: ['look', 'voice', 'family'], copies: ['family'] },
  script: { besides: SCRIPT_WRITES, copies: SCRIPT_WRITES },
  visual_script: { besides: ['version'], copies: ['version'] },
  layout: { besides: [], copies: [] },
}

/** What a prompt asks for in each shot. The schemas name only what no shot can do without. */
const SHOT_ASKS: Readonly<Partial<Record<TextStepKind, StepSchema>>> = {
  visual_script: asks('lines', 'place', 'figures', 'why', 'life', 'camera'),
  layout: {
    properties: {
      ...asks('n', 'caption_y', 'cover').properties,
      figures: { items: asks('x', 'y', 'height', 'on_steps', 'seat', 'turn', 'walk_to') },
      life: { items: asks('kind', 'x', 'y', 'w', 'h') },
    },
  },
}

/** Makes a step ready for its AI. Throws what keeps it from that, as the end of a sentence that begins with the step. */
export function prepareTextStep(parts: TextStepParts): PreparedTextStep {
  const { kind, prompt, settings, inputs, memory, postId, rotation } = parts
  const needed = FILES_NEEDED[kind]
  if (inputs.length !== needed) {
    const files = `${inputs.length} file${inputs.length === 1 ? '' : 's'}`
    throw new Error(`reads ${files}, and a ${kind.replace('_', ' ')} step needs ${needed}.`)
  }
  const [first, second] = inputs
  switch (kind) {
    case 'idea':
      return prepareIdeaStep(prompt, settings, memory, rotation)
    case 'script':
      return prepareScript({ prompt, settings, brief: first, memory, postId })
    case 'visual_script':
      return prepareVisualScript(prompt, settings, first, second)
    case 'layout':
      return prepareLayout(prompt, settings, first, second)
  }
}

export function textStepWrites(settings: unknown): StepWrites {
  const { storybook: kind } = fieldsOf(settings)
  return isTextStepKind(kind) ? WRITES[kind] : { besides: [], copies: [] }
}

/** All that such a step's AI is asked for, where its schema does not say. */
export function textStepAsks({ storybook: kind }: Settings): StepSchema | undefined {
  const shot = isTextStepKind(kind) ? SHOT_ASKS[kind] : undefined
  return shot && { properties: { world: {}, shots: { items: shot } } }
}

/** The schema for a hand-made answer of such a step; `undefined` for another step, or when it cannot be read. */
export function textStepSchema(settings: unknown): StepSchema | undefined {
  const { storybook: kind, schema } = fieldsOf(settings)
  const read = parseStepSchema(schema)
  if (!isTextStepKind(kind) || !read.ok) return undefined
  const filled = withFilledText(read.value)
  return kind === 'script' ? withFilledScript(filled) : filled
}

function asks(...names: readonly string[]) {
  return { properties: Object.fromEntries(names.map(name => [name, {}])) }
}
