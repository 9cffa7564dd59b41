import type { Pipeline } from '@vellora/online-service/domain/pipelines.ts'
import type { Platform } from '@vellora/records/channels/channel.ts'
import type { Language } from '@vellora/records/core/words.ts'
import type { AssetType } from '@vellora/records/library/library.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import type { Product } from '../stand-ins/product/product.ts'

export type Wishes = {
  readonly language: Language
  /** As short as the Recipe allows. */
  readonly short: boolean
}

/** A Pipeline whose Posts show one Example. */
export type ExamplePipeline = {
  readonly example: ExampleId
  readonly pipeline: Pick<Pipeline, 'name' | 'goal'> & Partial<Pipeline>
  readonly recipe: Recipe
  /** Where its Posts go out; by itself on two platforms. */
  readonly platforms?: readonly Platform[]
  /** Files for the Page's Library, by Folder. The Pipeline is linked to each of these Folders. */
  readonly library?: Readonly<Record<string, readonly LibraryFile[]>>
  /** The running web product that a launch film is captured from. It is stopped once the Post is made. */
  readonly product?: Pick<Product, 'signIn' | 'stop'>
}

export type LibraryFile = { readonly name: string; readonly type: AssetType; readonly bytes: Uint8Array }

/** Each file in set-ups/ exports one as `setUp`; the file's name is the Example's name for script/examples. */
export type SetUp = {
  readonly languages: readonly Language[]
  /** The short one has few frames a second: what moves in it can't be judged. */
  readonly shortHasFewFrames?: true
  readonly pipeline: (wishes: Wishes) => ExamplePipeline | Promise<ExamplePipeline>
}
