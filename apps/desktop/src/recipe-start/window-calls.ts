import type { StepAdvice } from '@vellora/records/addons/routing/step-advice.ts'
import type { StepSheetOptions, ToolChange } from '@vellora/records/addons/routing/step-sheet.ts'
import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import type { Blueprint } from '@vellora/records/blueprint/blueprint.ts'
import type { RecipeRefusal } from '@vellora/records/pipelines/recipe/recipe-save.ts'
import type {
  RecipeChoice,
  RecipeSource,
  RecipeStartRefusal,
} from '@vellora/records/pipelines/recipe/recipe-start.ts'
import type { SavedRecipe } from '@vellora/records/pipelines/recipe/recipe-versions.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { tryCall } from '@vellora/records/window/window-call.ts'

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

type Ids = [pageId: string, pipelineId: string]

/** The window's calls that start or change a Pipeline's Recipe. */
export const RECIPE_START_CHANNELS = {
  sources: tryCall<Ids, readonly RecipeSource[]>('recipe-start:sources'),
  start: tryCall<[...Ids, choice: RecipeChoice], RecipeStarted>('recipe-start:start'),
  change: tryCall<[...Ids, request: string], RecipeChanged>('recipe-start:change'),
  options: tryCall<[example: ExampleId, tool: StepTool], StepSheetOptions>('recipe-start:options'),
  useTool: tryCall<[...Ids, change: ToolChange], ToolUsed>('recipe-start:use-tool'),
  /** `pipelineId` is null for a planning chat's card. */
  advice: tryCall<
    [pipelineId: string | null, example: ExampleId, tools: readonly StepTool[]],
    readonly StepAdvice[]
  >('recipe-start:advice'),
  addPart: tryCall<[...Ids, request: PartToAdd], PartAdded>('recipe-start:add-part'),
  answerOffer: tryCall<[pipelineId: string, key: string], null>('recipe-start:answer-offer'),
}
