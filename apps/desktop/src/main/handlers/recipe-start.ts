import { checkChangeRequest } from '@vellora/records/addons/routing/recipe-tools.ts'
import { isOfferKey } from '@vellora/records/addons/routing/step-advice.ts'
import { checkToolChange } from '@vellora/records/addons/routing/step-sheet.ts'
import { readOneStepTool, readStepTools } from '@vellora/records/addons/routing/step-tools.ts'
import { fieldsOf, isWholePositive } from '@vellora/records/core/parsed.ts'
import { checkRecipeChoice, recipeStartProblemText } from '@vellora/records/pipelines/recipe/recipe-start.ts'
import { isExampleId } from '@vellora/records/recipes/examples.ts'
import type { PartToAdd, RecipeChanger } from '../../recipe-start/recipe-change.ts'
import type { RecipeStartSource } from '../../recipe-start/recipe-start-source.ts'
import { RECIPE_START_CHANNELS } from '../../recipe-start/window-calls.ts'
import {
  argument,
  argumentBy,
  argumentByAll,
  OF_PIPELINE,
  orNull,
  pipelineIdOf,
} from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { passingOnTo } from '../window-calls/passing-on.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

const PART_ID = /^[a-z0-9_-]{1,64}$/

const exampleOf = argument(isExampleId, 'That is not an Example Vellora has.')
const offerKeyOf = argument(isOfferKey, "That is not an offer of Vellora's.")
const choiceOf = argumentBy(checkRecipeChoice, recipeStartProblemText)
const versionOf = argument(isWholePositive, 'Say which version of the Recipe you were looking at.')
const partIdOf = argument(
  (value): value is string => typeof value === 'string' && PART_ID.test(value),
  'That is not a part of a Post.',
)

export function serveRecipeStart(
  link: WindowLink,
  source: RecipeStartSource | undefined,
  changer: RecipeChanger | undefined,
): void {
  link.handleWindowCalls(recipeStartHandlers(source, changer))
}

/** The window sends ids, versions and the Member's words; the steps and tools that get saved are made here. */
export function recipeStartHandlers(
  source: RecipeStartSource | undefined,
  changer: RecipeChanger | undefined,
): WindowHandlers {
  return handlersOf(RECIPE_START_CHANNELS, {
    ...passingOnTo(source)({
      sources: ['read the Recipes to start from', ...OF_PIPELINE],
      start: ['start the Recipe', ...OF_PIPELINE, choiceOf],
    }),
    ...passingOnTo(changer)({
      change: ['change the Recipe', ...OF_PIPELINE, argumentByAll(checkChangeRequest)],
      options: ['read the other tools for the step', exampleOf, argumentByAll(readOneStepTool)],
      useTool: ["change the step's tool", ...OF_PIPELINE, argumentByAll(checkToolChange)],
      addPart: ['add the part back', ...OF_PIPELINE, partToAddOf],
      answerOffer: ['remember the answer', pipelineIdOf, offerKeyOf],
    }),
    advice: answeringFrom(changer)('read what the steps could use', (recipes, pipeline, example, tools) => {
      const pipelineId = orNull(pipelineIdOf)(pipeline)
      return recipes.advice(exampleOf(example), argumentByAll(readStepTools)(tools), pipelineId)
    }),
  })
}

function partToAddOf(request: unknown): PartToAdd {
  const { part, basedOn } = fieldsOf(request)
  return { part: partIdOf(part), basedOn: versionOf(basedOn) }
}
