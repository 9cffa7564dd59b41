import type { FreshTail } from '@vellora/records/builds/fresh-tail.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import type { ExampleProject, PipelineAbout } from './example-project.ts'
import { recipeWithTools } from './example-recipes.ts'
import { hollowfernFiles } from './storybook/sample-files.ts'
import { clipPostRecipe } from './uploaded/clip-post-recipe.ts'
import { freshTail } from './uploaded/fresh-tail.ts'
import { uploadedVideoRecipe } from './uploaded/uploaded-video-recipe.ts'
import type { UploadedAbout } from './uploaded/words-prompts.ts'

/** An Example's Recipe, made from the sample files that Vellora carries. */
export function bundledExampleRecipes(
  example: ExampleId,
  project: ExampleProject,
  tools: Parameters<typeof recipeWithTools>[3] = [],
): Recipe {
  return recipeWithTools(example, project, hollowfernFiles, tools)
}

/** What ends a Recipe that was built without an Example, with the same numbers as the Examples have. */
export function bundledFreshTail({ name, goal }: PipelineAbout): FreshTail {
  return freshTail(hollowfernFiles, { about: { name, goal } })
}

/** What makes a Post of a video that its Maker finished themselves. */
export function bundledUploadedRecipe(about: UploadedAbout, canLook: boolean): Recipe {
  return uploadedVideoRecipe(hollowfernFiles, { about, canLook })
}

export function bundledClipRecipe({ name }: Pick<PipelineAbout, 'name'>): Recipe {
  return clipPostRecipe(hollowfernFiles, { name })
}
