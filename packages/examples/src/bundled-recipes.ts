import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import type { ExampleProject } from './example-project.ts'
import { recipeWithTools } from './example-recipes.ts'
import { hollowfernFiles } from './storybook/sample-files.ts'

/** An Example's Recipe, made from the sample files that Vellora carries. */
export function bundledExampleRecipes(
  example: ExampleId,
  project: ExampleProject,
  tools: Parameters<typeof recipeWithTools>[3] = [],
): Recipe {
  return recipeWithTools(example, project, hollowfernFiles, tools)
}
