import { checkChangeRequest } from '@vellora/records/addons/routing/recipe-tools.ts'
import { isOfferKey } from '@vellora/records/addons/routing/step-advice.ts'
import { checkToolChange } from '@vellora/records/addons/routing/step-sheet.ts'
import { readOneStepTool, readStepTools } from '@vellora/records/addons/routing/step-tools.ts'
import { fieldsOf, isWholePositive, type ReadResult } from '@vellora/records/core/parsed.ts'
import { checkRecipeChoice, recipeStartProblemText } from '@vellora/records/pipelines/recipe/recipe-start.ts'
import { isExampleId } from '@vellora/records/recipes/examples.ts'
import type { RecipeChanger } from '../../recipe-start/recipe-change.ts'
import type { RecipeStartSource } from '../../recipe-start/recipe-start-source.ts'
import { type PartToAdd, RECIPE_START_CHANNELS } from '../../recipe-start/window-calls.ts'
import { argument, checked, pageIdOf, pipelineIdOf, refuse } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

const PART_ID = /^[a-z0-9_-]{1,64}$/

const exampleOf = argument(isExampleId, 'That is not an Example Vellora has.')
const offerKeyOf = argument(isOfferKey, "That is not an offer of Vellora's.")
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
  const starting = answeringFrom(source)
  const changing = answeringFrom(changer)

  return handlersOf(RECIPE_START_CHANNELS, {
    sources: starting('read the Recipes to start from', (recipes, page, pipeline) =>
      recipes.sources(pageIdOf(page), pipelineIdOf(pipeline)),
    ),
    start: starting('start the Recipe', (recipes, page, pipeline, choice) =>
      recipes.start(
        pageIdOf(page),
        pipelineIdOf(pipeline),
        checked(checkRecipeChoice(choice), recipeStartProblemText),
      ),
    ),
    change: changing('change the Recipe', (recipes, page, pipeline, request) =>
      recipes.change(pageIdOf(page), pipelineIdOf(pipeline), accepted(checkChangeRequest(request))),
    ),
    options: changing('read the other tools for the step', (recipes, example, tool) =>
      recipes.options(exampleOf(example), accepted(readOneStepTool(tool))),
    ),
    useTool: changing("change the step's tool", (recipes, page, pipeline, change) =>
      recipes.useTool(pageIdOf(page), pipelineIdOf(pipeline), accepted(checkToolChange(change))),
    ),
    addPart: changing('add the part back', (recipes, page, pipeline, request) =>
      recipes.addPart(pageIdOf(page), pipelineIdOf(pipeline), partToAddOf(request)),
    ),
    advice: changing('read what the steps could use', (recipes, pipeline, example, tools) => {
      const pipelineId = pipeline === null ? null : pipelineIdOf(pipeline)
      return recipes.advice(exampleOf(example), accepted(readStepTools(tools)), pipelineId)
    }),
    answerOffer: changing('remember the answer', async (recipes, pipeline, key) => {
      await recipes.answerOffer(pipelineIdOf(pipeline), offerKeyOf(key))
      return null
    }),
  })
}

function partToAddOf(request: unknown): PartToAdd {
  const { part, basedOn } = fieldsOf(request)
  return { part: partIdOf(part), basedOn: versionOf(basedOn) }
}

function accepted<Value>(read: ReadResult<Value>): Value {
  return read.ok ? read.value : refuse(read.problems.join(' '))
}
