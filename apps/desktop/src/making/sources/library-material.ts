import { sentence } from '@vellora/records/core/sentence.ts'
import type { LibraryAsset } from '@vellora/records/library/library.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import type { CachedAsset, LibraryCache } from '../../library-cache/library-cache.ts'
import type { LibraryViewSource } from '../../library-cache/library-source.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'

/** A file of the Library by its name there, and its copy on this Computer. */
export type MaterialFile = { readonly name: string; readonly file: string }
export type MaterialAsset = MaterialFile & { readonly id: string }

/** What the steps of a Post bring from the Library is found and fetched with. */
export type MaterialDeps = {
  readonly view: LibraryViewSource
  readonly cache: LibraryCache
  readonly pageId: string
  readonly pipelineId: string
  /** What the files are for. */
  readonly recipe?: Recipe
}

/** The Page's Library as it is now, with what the Pipeline links of it. */
export async function readMaterial({ view, pageId, pipelineId }: Omit<MaterialDeps, 'cache'>) {
  const library = await view.view(pageId)
  const links = library.pipelines.find(({ id }) => id === pipelineId)?.linked ?? []
  return { library, links }
}

/** The given Assets as files, in the Library's order; one that was deleted just now is left out. */
export async function fetchAssets(
  { cache, pageId }: MaterialDeps,
  wanted: readonly Pick<LibraryAsset, 'id'>[],
  signal?: AbortSignal,
): Promise<readonly CachedAsset[]> {
  if (wanted.length === 0) return []
  const ids = new Set(wanted.map(({ id }) => id))
  const links = [...ids].map(assetId => ({ assetId }))
  const { assets } = await cache.prepare(pageId, links, signal)
  return assets.filter(({ asset }) => ids.has(asset.id))
}

/** The copy of one of the fetched Assets. Throws when it is missing, since the step cannot do without. */
export function copyOf(
  assets: readonly CachedAsset[],
  { id, name }: Pick<LibraryAsset, 'id' | 'name'>,
): MaterialFile {
  const found = assets.find(({ asset }) => asset.id === id)
  if (!found) throw new LibraryCacheError(sentence('{name} is no longer in the Library.', { name }), true)
  return { name, file: found.file }
}

/** What trying again cannot help ends the step; everything else is the runner's to try again. */
export async function forStep<Value>(work: () => Promise<Value>): Promise<Value> {
  try {
    return await work()
  } catch (error) {
    if (error instanceof LibraryCacheError && !error.retryable) {
      throw new PermanentStepFailure(error.wording, { cause: error })
    }
    throw error
  }
}
