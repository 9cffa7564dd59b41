import type { StepAdvice } from '@vellora/records/addons/routing/step-advice.ts'
import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import type { Blueprint } from '@vellora/records/blueprint/blueprint.ts'
import type { RecipeRefusal } from '@vellora/records/pipelines/recipe/recipe-save.ts'
import type { RecipeStartRefusal } from '@vellora/records/pipelines/recipe/recipe-start.ts'
import type { SavedRecipe } from '@vellora/records/pipelines/recipe/recipe-versions.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { callsTo, tryCall } from '@vellora/records/window/window-call.ts'
import type { RecipeChanger } from './recipe-change.ts'
import type { RecipeStartSource } from './recipe-start-source.ts'

type Refused<Code extends string> = { readonly refused: Code; readonly text: string }
type SavedSteps = {
  readonly saved: SavedRecipe
  readonly steps: readonly Step[]
  readonly tools: readonly StepTool[]
}

export type PartToAdd = { readonly part: string; readonly basedOn: number }

export type RecipeStarted = { readonly started: { readonly version: number } } | Refused<RecipeStartRefusal>
export type RecipeChanged = { readonly saved: SavedRecipe } | Refused<RecipeRefusal | 'nothing_to_design'>
export type ToolUsed =
  | (SavedSteps & { readonly tool: StepTool })
  | Refused<RecipeRefusal | 'no_tool' | 'not_offered' | 'not_ready'>
export type PartAdded =
  (SavedSteps & { readonly blueprint: Blueprint }) | Refused<RecipeRefusal | 'cannot_add'>

/** The window's calls that start or change a Pipeline's Recipe. */
export const RECIPE_START_CHANNELS = {
  ...callsTo<RecipeStartSource & Omit<RecipeChanger, 'advice'>>({
    sources: 'recipe-start:sources',
    start: 'recipe-start:start',
    change: 'recipe-start:change',
    options: 'recipe-start:options',
    useTool: 'recipe-start:use-tool',
    addPart: 'recipe-start:add-part',
    answerOffer: 'recipe-start:answer-offer',
  }),
  /** `pipelineId` is null for a planning chat's card. */
  advice: tryCall<
    [pipelineId: string | null, example: ExampleId, tools: readonly StepTool[]],
    readonly StepAdvice[]
  >('recipe-start:advice'),
}
