import type { StepAdvice } from '@vellora/records/addons/routing/step-advice.ts'
import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import { callsTo, tryCall } from '@vellora/records/window/window-call.ts'
import type { RecipeChanger } from './recipe-change.ts'
import type { RecipeStartSource } from './recipe-start-source.ts'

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
