/** Loads the Examples, which are large: the main process imports this module only when it is needed. */
import { withStandIns, withTool } from '@vellora/examples/example-recipes.ts'
import { madeWith, RECIPE_SLOTS } from '@vellora/records/addons/routing/recipe-slots.ts'
import { type LackingTools, standInUses } from '@vellora/records/addons/routing/stand-in-making.ts'
import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import type { BuildMadeFrom } from '@vellora/records/builds/build-folder.ts'
import { COST_TOOLS, type CostTool } from '@vellora/records/costs/cost-tools.ts'
import type { BuildCostOk } from '@vellora/records/planning/build-terms.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'

type RecipeWithTools = BuildMadeFrom['recipe']

/**
 * A draft never pays; the full Recipe pays only the tools that the Member saw a price for. What is `bought` already
 * needs no sign-in, so no Stand-in takes its place.
 */
export function buildRecipes(
  { tools = [], ...recipe }: RecipeWithTools,
  lacking: LackingTools,
  { price }: BuildCostOk,
  bought: readonly string[] = [],
): { readonly draft: Recipe; readonly full: Recipe } {
  const without = (missing: LackingTools, replaceable = tools) =>
    withStandIns(recipe, standInUses(recipe.steps, replaceable, missing))
  const unpriced = COST_TOOLS.filter(tool => !price.some(line => line.tool === tool))
  return {
    draft: without({ ...lacking, ...notSignedIn(COST_TOOLS) }),
    full: without(
      { ...notSignedIn(unpriced), ...lacking },
      tools.filter(({ stepId }) => !bought.includes(stepId)),
    ),
  }
}

export function notSignedIn(tools: readonly CostTool[]): LackingTools {
  return Object.fromEntries(tools.map(tool => [tool, { kind: 'not_signed_in' }]))
}

/** A Build's Recipe with the tools that somebody has chosen for its Pipeline since it began. */
export function withLaterTools(
  recipe: RecipeWithTools,
  own: Recipe,
  example: ExampleId,
  now: readonly StepTool[],
): RecipeWithTools {
  const later = (made: StepTool) =>
    now.find(({ stepId, tool }) => stepId === made.stepId && tool !== made.tool) ?? made
  const { tools = [] } = recipe
  return tools.reduce((current, made) => {
    const chosen = later(made)
    const slot = RECIPE_SLOTS[example].find(({ stepId }) => stepId === made.stepId)
    if (chosen === made || !slot) return current
    return {
      ...withTool(current, own, example, slot.stepId, madeWith(slot, chosen)),
      tools: current.tools?.map(tool => (tool === made ? chosen : tool)),
    }
  }, recipe)
}

/** Applies a card's tools to the steps of its Recipe that still have their Example's own tool. */
export function withCardTools(
  recipe: Recipe,
  example: ExampleId,
  tools: readonly StepTool[],
): RecipeWithTools {
  const made = tools.reduce((current, chosen) => {
    const slot = RECIPE_SLOTS[example].find(({ stepId }) => stepId === chosen.stepId)
    const step = recipe.steps.find(({ id }) => id === chosen.stepId)
    if (!slot || step?.kind !== 'tool' || step.tool !== slot.own) return current
    return withTool(current, recipe, example, slot.stepId, madeWith(slot, chosen))
  }, recipe)
  return { ...made, ...(tools.length > 0 && { tools }) }
}
