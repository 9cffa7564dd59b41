import { fitLine, oneLine } from '../../core/line-fitting.ts'
import { isNotBlank, type ReadResult, unreadable } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import type { PricedStep } from '../../costs/paid-steps.ts'
import { TALKING_ICONS_ACTION } from '../../footage/talking/talking.ts'
import { talkingPicturesSource } from '../../footage/talking/talking-pictures.ts'
import type { ExampleId } from '../../recipes/examples.ts'
import type { Step } from '../../recipes/recipe.ts'
import type { ToolCost } from '../tool-cost.ts'
import { needsFor, type StepNeeds } from './recipe-needs.ts'
import { GROK_PLATES, OUTLINES, type OutlineRow } from './recipe-outlines.ts'
import {
  grokPaints,
  madeWith,
  OWN_ACTION,
  OWN_TOOL,
  RECIPE_SLOTS,
  runnerCatalogue,
  slotsOf,
  type ToolSlot,
} from './recipe-slots.ts'
import { routeRecipe, type StepRoute } from './router.ts'
import type { RouterWorld } from './router-candidates.ts'
import { STEP_TOOL_TEXT_MOST, type StepTool } from './step-tools.ts'
import { toolInUse } from './tool-in-use.ts'

/** The tool that was picked for one slot of an Example. */
export type DesignedTool = { readonly slot: ToolSlot; readonly pick: StepRoute; readonly tool: StepTool }

/** A row of the Recipe tab. Its texts are English; the window words them. */
export type ToolRow = {
  readonly key: string
  readonly name: string
  readonly toolName: string
  readonly addonId: string | null
  readonly cost: ToolCost | 'built_in'
  readonly tool: StepTool | null
  readonly words?: string
}

type RowSteps = readonly (Pick<Step, 'id' | 'tool'> & Partial<Pick<Step, 'settings'>>)[]

export const RECIPE_CHANGE_REQUEST_MAX = 500

/** Picks a tool for every slot of an Example, from what the making of a Post can use here. */
export function designTools(
  example: ExampleId,
  needs: StepNeeds,
  world: RouterWorld,
  steps?: readonly Step[],
): readonly DesignedTool[] {
  const slots = slotsOf(example, steps)
  const picks = routeRecipe(needsFor(example, needs, steps), {
    ...world,
    entries: runnerCatalogue(world.entries),
  })
  return picks.flatMap((pick, place) => {
    const slot = slots[place]
    return slot ? { slot, pick, tool: stepToolFrom(slot, pick) } : []
  })
}

export function stepToolFrom(
  { stepId, step }: ToolSlot,
  { need, tool, standIn, reason }: StepRoute,
  by: StepTool['by'] = 'vellora',
): StepTool {
  return {
    stepId,
    step,
    need: { words: need.words, hebrew: need.hebrew },
    tool: tool.id,
    toolName: tool.name,
    cost: tool.cost,
    standIn: standIn.id,
    standInName: standIn.name,
    reason: fitLine(reason, STEP_TOOL_TEXT_MOST),
    by,
  }
}

/** The rows of a Recipe that began as an Example. A step that the Recipe has no more has no row. */
export function toolRows(
  example: ExampleId,
  tools: readonly StepTool[],
  steps?: RowSteps,
): readonly ToolRow[] {
  const inUse = tools.map(tool => toolInUse(example, tool))
  return OUTLINES[example]
    .filter(row => !('slot' in row) || !steps || steps.some(({ id }) => id === row.slot.stepId))
    .flatMap(row => toolRow(row, inUse, steps ?? []) ?? [])
}

/** The steps that an Example's own paid tools still make, as they are priced. */
export function toolsPaidSteps(example: ExampleId, tools: readonly StepTool[]): readonly PricedStep[] {
  return RECIPE_SLOTS[example]
    .filter(slot => {
      const saved = toolOf(slot.stepId, tools)
      return !saved || madeWith(slot, saved) === slot.own
    })
    .map(ownStep)
}

/** A slot's step as its own tool makes it. */
export function ownStep({ stepId, step, own }: ToolSlot): PricedStep {
  return { id: stepId, name: stepId, kind: 'tool', tool: own, settings: { action: OWN_ACTION[step] } }
}

/** Checks what a Member typed to have a Recipe changed. */
export function checkChangeRequest(typed: unknown): ReadResult<string> {
  if (!isNotBlank(typed)) return unreadable(t('Say what you want changed in the Recipe.'))
  const request = oneLine(typed)
  if (request.length <= RECIPE_CHANGE_REQUEST_MAX) return { ok: true, value: request }
  return unreadable(t('Say it in {most} characters or fewer.', { most: RECIPE_CHANGE_REQUEST_MAX }))
}

/** Nothing for a step that the Recipe's look has off. */
function toolRow(row: OutlineRow, tools: readonly StepTool[], steps: RowSteps): ToolRow | undefined {
  const { key, name } = row
  if ('talkingPictures' in row) {
    const made = steps.find(({ settings }) => settings?.action === TALKING_ICONS_ACTION)
    const maker = row.talkingPictures[talkingPicturesSource(made?.settings)]
    return maker && { key, name, cost: 'built_in', ...maker, tool: null }
  }
  if ('builtIn' in row) return { key, name, ...row.builtIn, cost: 'built_in', tool: null }
  const { stepId, own } = row.slot
  if (grokPaints(stepId, steps)) return { key, name, ...GROK_PLATES, addonId: null, cost: 'free', tool: null }
  const tool = toolOf(stepId, tools)
  if (!tool) {
    return { key, name, toolName: OWN_TOOL[own].name, addonId: own, cost: OWN_TOOL[own].cost, tool: null }
  }
  const addonId = tool.tool.startsWith('stand-in:') ? null : tool.tool
  return { key, name, toolName: tool.toolName, addonId, cost: tool.cost, tool }
}

function toolOf(stepId: string, tools: readonly StepTool[]): StepTool | undefined {
  return tools.find(tool => tool.stepId === stepId)
}
