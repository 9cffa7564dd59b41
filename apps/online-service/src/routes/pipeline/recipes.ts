import { isDeepStrictEqual } from 'node:util'
import { stepsGivenTo } from '@vellora/examples/own-subject.ts'
import { valueRead } from '@vellora/records/core/parsed.ts'
import { accessAtLeast } from '@vellora/records/people/page.ts'
import { checkRecipeSaveBody, type RecipeSave } from '@vellora/records/pipelines/recipe/recipe-save.ts'
import { checkRecipeStartBody } from '@vellora/records/pipelines/recipe/recipe-start.ts'
import { hasSameStep, stepEdits, withStepEdits } from '@vellora/records/pipelines/recipe/step-edits.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { parseRecipe } from '@vellora/records/steps/parse-recipe.ts'
import type { Store } from '../../base/database.ts'
import { refuse, valid } from '../../base/refusal.ts'
import { type Page, pagesOf } from '../../domain/pages.ts'
import { whoOf } from '../../domain/people/people.ts'
import { looksOf } from '../../domain/pipeline-looks.ts'
import {
  addRecipeVersion,
  eveningOkOf,
  type Pipeline,
  pipelinesOf,
  type RecipeVersion,
} from '../../domain/pipelines.ts'
import { pipelinesSharing, recipeInUse, sharedRecipe } from '../../domain/posts/clips.ts'
import { startRecipe } from '../../domain/recipe-start.ts'
import { type Answer, created, ok } from '../../http/answer.ts'
import type { Area, PageCall, PersonCall } from '../../http/route.ts'
import { pipelineAsked } from './pipeline-asked.ts'
import { tellMaker } from './pipeline-changes.ts'

const RECIPE = '/pages/{pageId}/pipelines/{pipelineId}/recipe'

/** The versions of a Pipeline's Recipe. */
export const recipesArea: Area = {
  routes: [
    { method: 'GET', path: RECIPE, access: 'viewer', answer: show },
    { method: 'POST', path: RECIPE, access: 'editor', answer: save },
    { method: 'GET', path: `${RECIPE}/sources`, access: 'viewer', answer: listSources },
    { method: 'POST', path: `${RECIPE}/start`, access: 'editor', answer: startFirst },
  ],
}

type Relative = { readonly pipeline: Pipeline; readonly page: Page }

function show(call: PageCall): Answer {
  const { store } = call.service
  const { id: pipelineId, pageId } = pipelineAsked(call)
  const current = recipeInUse(store, pipelineId)
  const relatives = current ? relativesOf(call, current) : []
  const steps = stepsOf(current)
  const { box } = looksOf(store, pipelineId).textStyle
  return ok({
    pageId,
    pipelineId,
    current: current ? versionLine(store, current) : null,
    versions: current?.version ?? 0,
    ...(box && { wordsPlaced: box }),
    relatives: relatives.map(relative => ({
      ...pipelineLine(relative),
      sharedSteps: sharedSteps(store, relative, steps),
    })),
  })
}

/** The steps of a Recipe that a relative has too, by their ids. */
function sharedSteps(store: Store, { pipeline }: Relative, steps: readonly Step[]): readonly string[] {
  const own = stepsOf(recipeInUse(store, pipeline.id))
  return steps.flatMap(step => (hasSameStep(own, step) ? [step.id] : []))
}

function stepsOf(recipe: Pick<RecipeVersion, 'steps'> | undefined): readonly Step[] {
  return (recipe && valueRead(parseRecipe({ steps: recipe.steps }))?.steps) ?? []
}

function pipelineLine({ pipeline: { id, name, state }, page }: Relative) {
  return {
    id,
    name,
    state,
    pageId: page.id,
    pageName: page.name,
    pageColour: page.colour,
    pageLogo: page.logo,
  }
}

/** The Recipes on all the person's Pages, this Page's first; none for somebody who could not start one here. */
function listSources(call: PageCall): Answer {
  const { store } = call.service
  const { id: pipelineId, pageId } = pipelineAsked(call)
  const mayStart =
    !recipeInUse(store, pipelineId) && editedPages(store, call.person).some(({ id }) => id === pageId)
  const sources = (mayStart ? pagesOf(store, call.person.id) : [])
    .toSorted((one, other) => Number(other.page.id === pageId) - Number(one.page.id === pageId))
    .flatMap(({ page }) => pipelinesOf(store, page.id).map(pipeline => ({ pipeline, page })))
    .flatMap(source => {
      const recipe = sharedRecipe(store, source.pipeline)
      if (!recipe) return []
      const { example, version, start } = recipe
      return {
        ...pipelineLine(source),
        example,
        version,
        ...(start === 'built_fresh' && { builtFresh: true }),
      }
    })
  return ok({ pageId, pipelineId, sources })
}

function startFirst(call: PageCall): Answer {
  const { service, body, person } = call
  const pipeline = pipelineAsked(call)
  const asked = valid(checkRecipeStartBody(body))
  if (recipeInUse(service.store, pipeline.id)) refuse(409, 'has_recipe')
  const { version } = startRecipe(service, pipeline, asked, person.id)
  service.live.changed(pipeline.pageId, 'pipelines')
  return created({ version, applied: [] })
}

function versionLine(store: Store, recipe: RecipeVersion) {
  const { version, example, start, copiedFrom, savedBy, savedAt, steps, tools, blueprint } = recipe
  return {
    version,
    example,
    ...(start && { start }),
    copiedFrom,
    savedBy: whoOf(store, savedBy)?.username ?? null,
    savedAt,
    steps,
    tools,
    ...(blueprint !== null && { blueprint }),
  }
}

function save(call: PageCall): Answer {
  const { service, body, person } = call
  const { store, live } = service
  const pipeline = pipelineAsked(call)
  const current = recipeInUse(store, pipeline.id) ?? refuse(409, 'no_recipe')
  const asked = valid(checkRecipeSaveBody(body))
  if (asked.basedOn !== current.version) refuse(409, 'stale')
  const next = nextVersion(current, asked)
  if (isDeepStrictEqual(next, contentOf(current, current.steps))) refuse(409, 'unchanged')
  const relatives = new Map(relativesOf(call, current).map(relative => [relative.pipeline.id, relative]))
  const others = asked.alsoApplyTo.map(id => {
    const { pipeline: other } = relatives.get(id) ?? refuse(409, 'not_a_relative')
    const given = (steps: readonly unknown[]) => stepsOf({ steps: stepsGivenTo(other, steps) })
    // What the steps tell of this Pipeline is no edit of the other's.
    const edits = stepEdits(given(current.steps), given(asked.recipe.steps))
    const own = recipeInUse(store, id)
    const steps = own && valueRead(parseRecipe({ steps: withStepEdits(stepsOf(own), edits) }))?.steps
    return steps ? { ...own, steps } : refuse(409, 'not_a_relative')
  })

  const saved = [pipeline, ...asked.alsoApplyTo.flatMap(id => relatives.get(id)?.pipeline ?? [])]
  const resting = saved.filter(each => each.state === 'live' && !eveningOkOf(store, each))
  return store.transaction(() => {
    const { version } = addRecipeVersion(service, {
      ...next,
      pipelineId: pipeline.id,
      example: current.example,
      start: asked.start ?? current.start,
      savedBy: person.id,
      version: current.version + 1,
    })
    const copiedFrom = { pipelineId: pipeline.id, pipelineName: pipeline.name, version }
    const applied = others.map(({ pipelineId, example, start, steps, tools, blueprint }) => {
      const own = { pipelineId, example, start, steps, tools, blueprint }
      return {
        pipelineId,
        version: addRecipeVersion(service, { ...own, copiedFrom, savedBy: person.id }).version,
      }
    })
    // An evening OK that rested counts again once Grok paints.
    for (const each of resting) if (eveningOkOf(store, each)) tellMaker(call, each)
    for (const { pageId } of saved) live.changed(pageId, 'pipelines')
    return created({ version, applied })
  })
}

type Content = Pick<RecipeVersion, 'steps' | 'tools' | 'blueprint'>

/** What an edit leaves out stays, as far as it fits the new steps. */
function nextVersion(current: RecipeVersion, asked: RecipeSave): Content {
  const { steps, tools, blueprint } = contentOf(current, asked.recipe.steps)
  return {
    steps,
    tools: asked.tools ?? tools,
    blueprint: asked.blueprint === undefined ? blueprint : asked.blueprint,
  }
}

/** A version with these steps, in the form in which an edit of it is read. */
function contentOf({ tools, blueprint }: RecipeVersion, steps: readonly unknown[]): Content {
  const planned = blueprint === null ? undefined : parseRecipe({ steps, blueprint })
  const recipe = planned?.ok ? planned : parseRecipe({ steps })
  const read = recipe.ok ? recipe.value : { steps: [] }
  return {
    steps: read.steps,
    tools: tools.filter(({ stepId }) => read.steps.some(({ id }) => id === stepId)),
    blueprint: read.blueprint ?? null,
  }
}

/** The other Pipelines that started from the same Example, on the Pages that the person edits. */
function relativesOf(call: PageCall, { example }: RecipeVersion): readonly Relative[] {
  const {
    service: { store },
    person,
    path,
  } = call
  if (!sharedRecipe(store, pipelineAsked(call))) return []
  return editedPages(store, person)
    .flatMap(page => pipelinesSharing(store, page.id, example).map(pipeline => ({ pipeline, page })))
    .filter(({ pipeline }) => pipeline.id !== path('pipelineId'))
}

function editedPages(store: Store, { id }: PersonCall['person']): readonly Page[] {
  return pagesOf(store, id)
    .filter(({ access }) => accessAtLeast(access, 'editor'))
    .map(({ page }) => page)
}
