import {
  checkRecipeStartBody,
  type RecipeChoice,
  type RecipeSource,
  type RecipeStartRefusal,
  readRecipeSources,
  recipeStartProblemText,
  recipeStartRefusalText,
} from '@vellora/records/pipelines/recipe/recipe-start.ts'
import { readSavedRecipe } from '@vellora/records/pipelines/recipe/recipe-versions.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import {
  askOrThrow,
  askPipeline,
  isRefused,
  MEMBERS_SEE,
  requireStatus,
} from '../pipelines/pipeline-calls.ts'
import { onlinePipelines } from '../pipelines/pipelines-source.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import { onlineAsker, type SourceDependencies } from '../session/online-asker.ts'
import { readValue } from '../session/unreadable-answer.ts'
import { type ExampleMaker, projectOf } from './example-maker.ts'
import type { ToolDesigner } from './tool-designer.ts'
import type { RecipeStarted } from './window-calls.ts'

export type RecipeStartSource = {
  readonly sources: (pageId: string, pipelineId: string) => Promise<readonly RecipeSource[]>
  readonly start: (pageId: string, pipelineId: string, choice: RecipeChoice) => Promise<RecipeStarted>
}

type RecipeStartDeps = SourceDependencies & {
  readonly exampleRecipes: ExampleMaker
  readonly designTools?: ToolDesigner
}

const REFUSALS: readonly RecipeStartRefusal[] = ['has_recipe', 'no_source']
const NOT_TAKEN = {
  status: 400,
  error: 'invalid',
  message:
    'The online service would not start the Recipe from that. Update Vellora; if it is up to date, the online service is at fault.',
}

/** Gives a Pipeline its first Recipe, from an Example or from another Pipeline's. */
export function onlineRecipeStart({
  exampleRecipes,
  designTools,
  ...online
}: RecipeStartDeps): RecipeStartSource {
  const ask = onlineAsker(online)
  const pipelines = onlinePipelines(online)

  async function exampleBody(pageId: string, pipelineId: string, example: ExampleId) {
    const project = projectOf(await pipelines.list(pageId), pipelineId)
    const tools = (await designTools?.(example, { name: project.name, goal: project.goal })) ?? []
    const { steps } = await exampleRecipes(example, project, tools)
    const body = { example, steps, ...(tools.length > 0 && { tools }) }
    const checked = checkRecipeStartBody(body)
    const problem = checked.ok ? undefined : checked.problems[0]
    if (problem) throw new LibraryCacheError(recipeStartProblemText(problem), false)
    return body
  }

  return {
    async sources(pageId, pipelineId) {
      const answer = await askOrThrow(ask, {
        method: 'GET',
        path: `/pages/${pageId}/pipelines/${pipelineId}/recipe/sources`,
        what: 'read the Recipes to start from',
        forbidden: MEMBERS_SEE,
      })
      const names = { is: 'the Recipes to start from', sent: 'Recipes' }
      return readValue(answer, readRecipeSources(answer.body, pageId, pipelineId), names)
    },

    async start(pageId, pipelineId, choice) {
      const call = {
        method: 'POST',
        path: `/pages/${pageId}/pipelines/${pipelineId}/recipe/start`,
        json: 'copyFrom' in choice ? choice : await exampleBody(pageId, pipelineId, choice.example),
        what: 'start the Recipe',
        forbidden: "Only an Editor of the Page can start a Pipeline's Recipe",
        refusals: [NOT_TAKEN],
      }
      const answer = await askPipeline(ask, call)
      const refused = REFUSALS.find(code => isRefused(answer, 409, code))
      if (refused) return { refused, text: recipeStartRefusalText(refused) }
      requireStatus(answer, call, 201)
      const { version } = readValue(answer, readSavedRecipe(answer.body), 'a started Recipe')
      return { started: { version } }
    },
  }
}
