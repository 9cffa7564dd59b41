import {
  NEEDS_SYSTEM_PROMPT,
  type NeedsQuestion,
  needsPrompt,
  readNeedsReply,
  type StepNeeds,
} from '@vellora/records/addons/routing/recipe-needs.ts'
import { slotsOf } from '@vellora/records/addons/routing/recipe-slots.ts'
import { designTools } from '@vellora/records/addons/routing/recipe-tools.ts'
import type { RouterWorld } from '@vellora/records/addons/routing/router-candidates.ts'
import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import { type AskAccountDeps, askAccount, warn } from './ask-account.ts'

/** One step tool for each tool slot, in the slots' order. */
export type ToolDesigner = (
  example: ExampleId,
  about: Omit<NeedsQuestion, 'example'>,
) => Promise<readonly StepTool[]>

/** `undefined` while this Computer has no copy of the Add-ons catalogue. */
export type ReadWorld = () => Promise<RouterWorld | undefined>

const NEEDS_TIMEOUT_MS = 90_000

/** The AI Account says what each tool step needs, and the router picks the tools. Without an answer the default needs do. */
export function toolDesigner(deps: AskAccountDeps & { readonly world: ReadWorld }): ToolDesigner {
  return async (example, about) => {
    if (slotsOf(example, about.steps).length === 0) return []
    const world = await deps.world()
    if (!world) return []
    const needs = await askNeeds(deps, { ...about, example })
    return designTools(example, needs, world, about.steps).map(({ tool }) => tool)
  }
}

async function askNeeds(deps: AskAccountDeps, question: NeedsQuestion): Promise<StepNeeds> {
  const { reply } = await askAccount(deps, {
    prompt: needsPrompt(question),
    system: NEEDS_SYSTEM_PROMPT,
    timeoutMs: NEEDS_TIMEOUT_MS,
    couldNot: 'Could not ask the AI Account for the needs of a Recipe: ',
  })
  if (reply === undefined) return {}
  const needs = readNeedsReply(reply, question.example, question.steps)
  if (needs.ok) return needs.value
  warn(deps, `The AI Account's needs for a Recipe could not be used: ${needs.problems.join(' ')}`)
  return {}
}
