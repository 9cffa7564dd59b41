import type { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import type { ExampleProject } from '@vellora/examples/example-project.ts'
import type { PipelinesList } from '@vellora/records/pipelines/pipelines-list.ts'
import type { CardWishes } from '@vellora/records/planning/card-wishes.ts'
import type { ProposalCard } from '@vellora/records/planning/proposal-card.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import { PIPELINE_GONE } from '../session/online-calls.ts'

export type ExampleMaker = (...asked: Parameters<typeof bundledExampleRecipes>) => Recipe | Promise<Recipe>

/** The Examples are large, so they are loaded when the first one is needed. */
export const loadExampleRecipe: ExampleMaker = async (...asked) =>
  (await import('@vellora/examples/bundled-recipes.ts')).bundledExampleRecipes(...asked)

/** What the Recipe of a proposed Pipeline is made for. */
export type PlannedProject = Pick<
  ProposalCard,
  | 'name'
  | 'goal'
  | 'format'
  | 'picturesFrom'
  | 'picturesTo'
  | 'storyKind'
  | 'brief'
  | 'unmet'
  | 'tools'
  | keyof CardWishes
>

export function plannedProjectOf(planned: PlannedProject): ExampleProject {
  const { name, goal, picturesFrom: from, picturesTo: to, storyKind, brief, seconds, colours } = planned
  return {
    name,
    goal,
    pictures: { from, to },
    storyKind,
    ...(brief && { brief }),
    ...(seconds && { seconds }),
    ...(colours && { colours }),
  }
}

/** What an Example's steps are made for. Throws when the Pipeline has left the list. */
export function projectOf({ pipelines }: PipelinesList, pipelineId: string): ExampleProject {
  const pipeline = pipelines.find(({ id }) => id === pipelineId)
  if (!pipeline) throw new LibraryCacheError(PIPELINE_GONE, false)
  const { name, goal, picturesFrom, picturesTo, storyKind } = pipeline
  return { name, goal, pictures: { from: picturesFrom, to: picturesTo }, storyKind }
}
