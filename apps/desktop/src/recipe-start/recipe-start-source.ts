/*
 * Asks the online service for the Recipes a Pipeline can start from, and has it start one. A copy
 * of another Pipeline's Recipe sends the choice as it is, while an Example is first turned into
 * steps and tools on this Computer and checked before it is sent. A conflict with a known code
 * comes back as a refusal with its text; a body that fails the check throws.
 */
import type { Refused } from '@vellora/records/pipelines/pipeline-answers.ts'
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
import { ABOUT_PIPELINES, MEMBERS_SEE } from '../pipelines/pipeline-calls.ts'
import { onlinePipelines } from '../pipelines/pipelines-source.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { codeIn, onlineCalls, withCodes } from '../session/online-calls.ts'
import { readValue } from '../session/unreadable-answer.ts'
import { type ExampleMaker, projectOf } from './example-maker.ts'
import type { ToolDesigner } from './tool-designer.ts'

type RecipeStarted = { readonly started: { readonly version: number } } | Refused<RecipeStartRefusal>

export type RecipeStartSource = {
  readonly sources: (pageId: string, pipelineId: string) => Promise<readonly RecipeSource[]>
  readonly start: (pageId: string, pipelineId: string, choice: RecipeChoice) => Promise<RecipeStarted>
}

type RecipeStartDeps = SourceDependencies & {
  readonly exampleRecipes: ExampleMaker
  /**
   * Without a designer the steps are made with an empty list of tools.
   */
  readonly designTools?: ToolDesigner
}

/**
 * Used twice for a 409: to tell the call which codes to expect, and to pick the code out of the
 * answer. A new refusal has to be added here to reach the caller as one.
 */
const REFUSALS: readonly RecipeStartRefusal[] = ['has_recipe', 'no_source']
const NOT_TAKEN =
  'The online service would not start the Recipe from that. Update Vellora; if it is up to date, the online service is at fault.'

/** Gives a Pipeline its first Recipe, from an Example or from another Pipeline's. */
export function onlineRecipeStart({
  exampleRecipes,
  designTools,
  ...deps
}: RecipeStartDeps): RecipeStartSource {
  const online = onlineCalls(deps, ABOUT_PIPELINES)
  const pipelines = onlinePipelines(deps)

  // The order matters: the project's name and goal go to the designer, and the designed tools go
  // into the steps.
  async function exampleBody(pageId: string, pipelineId: string, example: ExampleId) {
    const project = projectOf(await pipelines.list(pageId), pipelineId)
    const tools = (await designTools?.(example, { name: project.name, goal: project.goal })) ?? []
    const { steps } = await exampleRecipes(example, project, tools)
    // An empty list is left out, so the body has no `tools` field at all.
    const body = { example, steps, ...(tools.length > 0 && { tools }) }
    const checked = checkRecipeStartBody(body)
    // Only the first problem is told, even if the check found several.
    const problem = checked.ok ? undefined : checked.problems[0]
    if (problem) throw new LibraryCacheError(recipeStartProblemText(problem), false)
    return body
  }

  return {
    sources: (pageId, pipelineId) =>
      online.read(
        {
          method: 'GET',
          path: `/pages/${pageId}/pipelines/${pipelineId}/recipe/sources`,
          what: 'read the Recipes to start from',
          forbidden: MEMBERS_SEE,
        },
        body => readRecipeSources(body, pageId, pipelineId),
        { is: 'the Recipes to start from', sent: 'Recipes' },
      ),

    async start(pageId, pipelineId, choice) {
      // The body is made before the request goes out, so when designing or checking an Example
      // throws, nothing has been sent.
      const answer = await online.send({
        method: 'POST',
        path: `/pages/${pageId}/pipelines/${pipelineId}/recipe/start`,
        json: 'copyFrom' in choice ? choice : await exampleBody(pageId, pipelineId, choice.example),
        what: 'start the Recipe',
        forbidden: "Only an Editor of the Page can start a Pipeline's Recipe",
        success: [201],
        reads: withCodes(409, REFUSALS),
        refusals: { '400 invalid': NOT_TAKEN },
      })
      const refused = codeIn(answer, REFUSALS)
      if (refused) return { refused, text: recipeStartRefusalText(refused) }
      // The whole saved Recipe is read from the answer, though only its version is passed on.
      const { version } = readValue(answer, readSavedRecipe(answer.body), 'a started Recipe')
      return { started: { version } }
    },
  }
}
