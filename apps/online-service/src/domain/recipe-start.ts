import { stepsGivenTo } from '@vellora/examples/own-subject.ts'
import { assetsNamedIn, forOtherLibrary } from '@vellora/records/blueprint/for-other-library.ts'
import { LINKED_ASSETS_MAX } from '@vellora/records/library/library-use.ts'
import { assetsForPipeline } from '@vellora/records/library/pipeline-assets.ts'
import type { RecipeStart } from '@vellora/records/pipelines/recipe/recipe-start.ts'
import { refuse } from '../base/refusal.ts'
import type { Service } from '../base/service-context.ts'
import { libraryContents, linksOf, setLinks } from './library.ts'
import { memberAccess } from './pages.ts'
import { addRecipeVersion, type Pipeline, pipelines, type RecipeVersion } from './pipelines.ts'
import { sharedRecipe } from './posts/clips.ts'

/** Gives a Pipeline its first Recipe. A copy is refused unless the person is on the Page of its source. */
export function startRecipe(
  service: Service,
  pipeline: Pipeline,
  start: RecipeStart,
  savedBy: string,
): RecipeVersion {
  const { id: pipelineId } = pipeline
  if (start.kind === 'example') {
    const { example, recipe, tools } = start
    return addRecipeVersion(service, { pipelineId, example, steps: recipe.steps, tools, savedBy })
  }
  const source = service.store.find(pipelines, { id: start.pipelineId, deletedAt: null })
  const recipe = source && sharedRecipe(service.store, source)
  if (!source || !recipe || !memberAccess(service, source.pageId, savedBy)) refuse(409, 'no_source')
  const { example, steps, tools, blueprint, version } = recipe
  const copiedFrom = { pipelineId: source.id, pipelineName: source.name, version }
  const isOnPage = source.pageId === pipeline.pageId
  const copied = {
    example,
    tools,
    blueprint: isOnPage ? blueprint : forOtherLibrary(blueprint),
    start: recipe.start,
    copiedFrom,
  }
  return service.store.transaction(() => {
    if (isOnPage) linkNamedFiles(service, pipeline, blueprint)
    return addRecipeVersion(service, { pipelineId, steps: stepsGivenTo(pipeline, steps), ...copied, savedBy })
  })
}

/** Without the files that its Recipe names, a Pipeline can make no Post. */
function linkNamedFiles({ store, live }: Service, { id, pageId }: Pipeline, blueprint: unknown): void {
  const named = assetsNamedIn(blueprint)
  if (named.length === 0) return
  const contents = libraryContents(store, pageId)
  const links = linksOf(store, id)
  const linked = assetsForPipeline(contents, links)
  const missing = contents.assets.filter(asset => named.includes(asset.id) && !linked.includes(asset))
  if (missing.length === 0 || links.length + missing.length > LINKED_ASSETS_MAX) return
  setLinks(store, id, [...links, ...missing.map(asset => ({ assetId: asset.id }))])
  live.changed(pageId, 'library')
}
