/*
 * Edits the steps of a Pipeline's saved Recipe in three ways: swapping the tool of one step,
 * putting a removed part back, or designing the tools again from a written request. Each path
 * opens the current version and its project, turns away what it can't do, builds new steps with a
 * matching list of tools, and sends both through one `save` based on the version it read. Answers
 * to switch offers are kept apart from the Recipe, so failing to read or store them doesn't fail a
 * change or the advice.
 */
import type { StepNeeds } from '@vellora/records/addons/routing/recipe-needs.ts'
import { madeWith, RECIPE_SLOTS, slotsOf } from '@vellora/records/addons/routing/recipe-slots.ts'
import { designTools } from '@vellora/records/addons/routing/recipe-tools.ts'
import { adviceFor, offerKey, type StepAdvice } from '@vellora/records/addons/routing/step-advice.ts'
import {
  changedStepTool,
  type OtherTool,
  type StepSheetOptions,
  stepSheetOptions,
  type ToolChange,
} from '@vellora/records/addons/routing/step-sheet.ts'
import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import { toolInUse } from '@vellora/records/addons/routing/tool-in-use.ts'
import type { Blueprint } from '@vellora/records/blueprint/blueprint.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { type Language, spokenIn, t } from '@vellora/records/core/words.ts'
import type { Refused } from '@vellora/records/pipelines/pipeline-answers.ts'
import { exampleBlueprint } from '@vellora/records/pipelines/recipe/example-blueprints.ts'
import type { RecipeRefusal } from '@vellora/records/pipelines/recipe/recipe-save.ts'
import type { SavedRecipe, SavedRecipeVersion } from '@vellora/records/pipelines/recipe/recipe-versions.ts'
import { chartBlueprint } from '@vellora/records/planning/compose/recipe-chart.ts'
import { addPartBack } from '@vellora/records/planning/compose/recipe-choices.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import type { Recipe, Step } from '@vellora/records/recipes/recipe.ts'
import type { PipelinesSource } from '../pipelines/pipelines-source.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import { type ExampleMaker, projectOf } from './example-maker.ts'
import type { ReadWorld, ToolDesigner } from './tool-designer.ts'

/**
 * `basedOn` is the version the part was picked from; if it isn't the current one, the request is
 * refused as stale.
 */
export type PartToAdd = { readonly part: string; readonly basedOn: number }

/**
 * The save's answer, together with the steps and tools that were sent in it.
 */
type SavedSteps = {
  readonly saved: SavedRecipe
  readonly steps: readonly Step[]
  readonly tools: readonly StepTool[]
}
type RecipeChanged = { readonly saved: SavedRecipe } | Refused<RecipeRefusal | 'nothing_to_design'>
type ToolUsed =
  | (SavedSteps & { readonly tool: StepTool })
  | Refused<RecipeRefusal | 'no_tool' | 'not_offered' | 'not_ready'>
type PartAdded = (SavedSteps & { readonly blueprint: Blueprint }) | Refused<RecipeRefusal | 'cannot_add'>

/** Changes the tool steps of a saved Recipe. Each change is saved as its next version, for no other Pipeline. */
export type RecipeChanger = {
  readonly options: (example: ExampleId, tool: StepTool) => Promise<StepSheetOptions>
  readonly useTool: (pageId: string, pipelineId: string, change: ToolChange) => Promise<ToolUsed>
  readonly addPart: (pageId: string, pipelineId: string, request: PartToAdd) => Promise<PartAdded>
  readonly advice: (
    example: ExampleId,
    tools: readonly StepTool[],
    pipelineId: string | null,
  ) => Promise<readonly StepAdvice[]>
  /**
   * Resolves also when the answer could not be stored.
   */
  readonly answerOffer: (pipelineId: string, key: string) => Promise<void>
  readonly change: (pageId: string, pipelineId: string, request: string) => Promise<RecipeChanged>
}

/** The keys of the switch offers that the signed-in person has answered, by Pipeline. */
export type AnsweredOffers = {
  readonly read: () => Promise<Readonly<Record<string, readonly string[]>>>
  readonly say: (pipelineId: string, key: string) => Promise<unknown>
}

type RecipeChangerDeps = {
  readonly pipelines: Pick<PipelinesSource, 'list' | 'recipe' | 'saveRecipe'>
  readonly designTools: ToolDesigner
  readonly exampleRecipes: ExampleMaker
  readonly world: ReadWorld
  /**
   * May give `undefined`; answers are then neither stored nor read back.
   */
  readonly offers: () => AnsweredOffers | undefined
  /** In which the window shows a step's other tools. What is saved stays English. */
  readonly language?: Language
}

const NO_RECIPE = 'This Pipeline has no Recipe yet, so there is nothing to change.'
const NO_CATALOGUE =
  'This Computer has no copy of the Add-ons catalogue yet, so it cannot say which other tools could do this step. Open Add-ons once, then open the step again.'
const STALE_STEP =
  'Someone saved this Recipe since you opened it, so nothing was changed. The Recipe is read again; open the step to see it as it is now.'
const STALE_CHART =
  'Someone saved this Recipe since you opened it, so nothing was changed. The Recipe is read again; look at it as it is now.'
const NO_TOOL = 'No tool was picked for that step, so there is nothing to change.'
const NOT_OFFERED =
  'That tool is not one of the choices for this step any more. Open the step to see the choices now.'
const CANNOT_ADD = 'This Recipe has nothing to add back.'
const NOTHING_TO_DESIGN =
  'No step of this Recipe is made by a tool the Member could change, so there is nothing to design again.'

export function recipeChanger(deps: RecipeChangerDeps): RecipeChanger {
  const { pipelines, exampleRecipes, language = 'en' } = deps

  // Reads the Recipe and the list of Pipelines side by side. A Pipeline without a Recipe throws
  // here instead of giving a refusal, so the callers can count on `current`.
  async function open(pageId: string, pipelineId: string) {
    const [{ current }, list] = await Promise.all([
      pipelines.recipe(pageId, pipelineId),
      pipelines.list(pageId),
    ])
    const project = projectOf(list, pipelineId)
    if (!current) throw new LibraryCacheError(NO_RECIPE, false)
    // The base is the version just read, not the caller's, which is why `useTool` and `addPart`
    // compare the two first. A `blueprint` goes along only when the Recipe has one; `useTool` and
    // `change` pass steps alone.
    const save = ({ steps, blueprint }: Recipe, tools: readonly StepTool[]) =>
      pipelines.saveRecipe(pageId, pipelineId, {
        basedOn: current.version,
        recipe: { steps },
        ...(blueprint && { blueprint }),
        tools,
        alsoApplyTo: [],
      })
    return { current, project, save }
  }

  // Throws without a catalogue, where `advice` answers with an empty list instead. `useTool` goes
  // through here too, so it judges a pick by the same choices that the sheet shows.
  async function options(example: ExampleId, tool: StepTool) {
    const world = await deps.world()
    if (!world) throw new LibraryCacheError(NO_CATALOGUE, false)
    return spokenIn(language, () => stepSheetOptions(example, tool, world))
  }

  // Swallows a rejected write. `useTool` calls this after its save, when an error would report a
  // change as failed although the new version is stored.
  async function answerOffer(pipelineId: string, key: string) {
    await deps
      .offers()
      ?.say(pipelineId, key)
      .catch(() => undefined)
  }

  async function answeredOffers(pipelineId: string) {
    const answered = await deps
      .offers()
      ?.read()
      .catch(() => undefined)
    return answered && ownValue(answered, pipelineId)
  }

  return {
    options,
    answerOffer,

    async advice(example, tools, pipelineId) {
      const world = await deps.world()
      if (!world) return []
      // Without a Pipeline there is no id to look answers up by, so nothing is read.
      const answered = pipelineId === null ? [] : await answeredOffers(pipelineId)
      return spokenIn(language, () => adviceFor(example, tools, world, answered))
    },

    // Swaps the tool of one step. Nothing is saved until the version, the step, the choice and the
    // tool's readiness have all passed, in that order.
    async useTool(pageId, pipelineId, { stepId, toolId, basedOn }) {
      const { current, project, save } = await open(pageId, pipelineId)
      const { example } = current
      // Comes before the look-ups: a step picked from version 3 must not be searched for in
      // version 4, where it may be gone or have other choices.
      if (current.version !== basedOn) return { refused: 'stale', text: t(STALE_STEP) }
      const was = current.tools.find(tool => tool.stepId === stepId)
      // A saved tool alone is not enough; its step must also be a slot for the steps as they are
      // now.
      const hasSlot = slotsOf(example, current.steps).some(slot => slot.stepId === stepId)
      if (!was || !hasSlot) return { refused: 'no_tool', text: t(NO_TOOL) }
      // The choices are worked out afresh, so a tool that dropped out since the sheet was opened
      // is refused.
      const other = (await options(example, was)).others.find(({ tool }) => tool.id === toolId)
      if (!other) return { refused: 'not_offered', text: t(NOT_OFFERED) }
      if (!other.ready) {
        return {
          refused: 'not_ready',
          // Worded when it is read, in the language of who reads it.
          get text() {
            return notReadyText(other)
          },
        }
      }

      const tool = changedStepTool(toolInUse(example, was), other.tool)
      // Only the changed step is made again. The other steps go into the save as they were.
      const steps = await stepsMadeWith([tool], current, await exampleRecipes(example, project))
      // Compares by identity, which works because `was` was found in this same array. The order
      // stays: of tools A, B and C with B changed, the result is A, the new tool, C.
      const tools = current.tools.map(saved => (saved === was ? tool : saved))
      const answer = await save({ steps }, tools)
      // A refused save leaves the offer unanswered, since the tool was not switched.
      if ('refused' in answer) return answer
      // Switching to a tool counts as answering the offer of that tool for that step.
      await answerOffer(pipelineId, offerKey(stepId, toolId))
      return { ...answer, tool, steps, tools }
    },

    // Puts a part back. The tools are widened first, because the Example's Recipe is made with
    // them, and cut down again once the resulting steps are known.
    async addPart(pageId, pipelineId, { part, basedOn }) {
      const { current, project, save } = await open(pageId, pipelineId)
      if (current.version !== basedOn) return { refused: 'stale', text: t(STALE_CHART) }
      const cannotAdd = { refused: 'cannot_add', text: t(CANNOT_ADD) } as const
      const shown = chartBlueprint(current)
      const own = exampleBlueprint(current.example)
      // Both blueprints are needed: the current version's as the one to add to, the Example's as
      // the one to take from.
      if (!shown || !own) return cannotAdd

      const allTools = await withMissingTools(current, deps.world)
      const start = { ...(await exampleRecipes(current.example, project, allTools)), blueprint: own }
      const added = addPartBack({ steps: current.steps, blueprint: shown }, start, part)
      if (!added.ok || !added.value.blueprint) return cannotAdd
      const { steps, blueprint } = added.value
      // `allTools` covers every missing slot it could fill, but one part may bring back fewer
      // steps. If two tool steps were taken out and one returns, the tool of the other is dropped
      // here.
      const tools = toolsAmong(steps, allTools)
      const answer = await save({ steps, blueprint }, tools)
      return 'refused' in answer ? answer : { ...answer, steps, blueprint, tools }
    },

    // Takes no `basedOn`, so it works on whatever version is current when it opens.
    async change(pageId, pipelineId, request) {
      const { current, project, save } = await open(pageId, pipelineId)
      const { name, goal } = project
      const about = { name, goal, request, current: current.tools, steps: current.steps }
      const designed = await deps.designTools(current.example, about)
      if (designed.length === 0) return { refused: 'nothing_to_design', text: t(NOTHING_TO_DESIGN) }
      // The designed tools replace the saved list as a whole; nothing of the old list is merged
      // in.
      const tools = toolsAmong(current.steps, designed)
      const steps = await stepsMadeWith(tools, current, await exampleRecipes(current.example, project))
      return save({ steps }, tools)
    },
  }
}

function notReadyText({ tool, action }: OtherTool): string {
  // Only `install` has its own advice; any other action is worded as setting up.
  const first =
    action === 'install' ? t('Install it first, then use it.') : t('Set it up first, then use it.')
  return `${t('{tool} is not ready on this Computer yet.', { tool: tool.name })} ${first}`
}

/** The version's steps, those of these tools replaced by the Example's own step for each tool. */
async function stepsMadeWith(
  tools: readonly StepTool[],
  { example, steps }: SavedRecipeVersion,
  base: Recipe,
): Promise<readonly Step[]> {
  const { withTool } = await import('@vellora/examples/example-recipes.ts')
  // Each round works on the result of the one before, so several tools add up. A tool without a
  // slot in this Example is passed over, and its step stays as it was.
  let recipe: Recipe = { steps }
  for (const tool of tools) {
    const slot = RECIPE_SLOTS[example].find(({ stepId }) => stepId === tool.stepId)
    if (slot) recipe = withTool(recipe, base, example, tool.stepId, madeWith(slot, tool))
  }
  return recipe.steps
}

/** The saved tools, and one picked for each slot whose step and tool were taken out; in the slots' order. */
async function withMissingTools(
  { example, steps, tools }: SavedRecipeVersion,
  readWorld: ReadWorld,
): Promise<readonly StepTool[]> {
  const slots = RECIPE_SLOTS[example].map(({ stepId }) => stepId)
  // A slot is missing only when its step and its saved tool are both gone. A step that merely has
  // no tool gets none picked for it.
  const missing = slots.filter(
    id => !steps.some(step => step.id === id) && !tools.some(tool => tool.stepId === id),
  )
  // The catalogue is read only when there is a gap to fill. If there is no copy of it, the saved
  // tools come back alone.
  const world = missing.length > 0 ? await readWorld() : undefined
  // The needs saved with the tools are used again, so the picks are made without asking for new
  // ones.
  const needs: StepNeeds = Object.fromEntries(tools.map(({ step, need }) => [step, { step, ...need }]))
  // Tools are designed for the whole Example, then cut to the missing slots, so a fresh pick never
  // stands in for a saved tool.
  const picked = (world ? designTools(example, needs, world) : [])
    .map(({ tool }) => tool)
    .filter(({ stepId }) => missing.includes(stepId))
  // Sorts a new array, so the saved version keeps its own. With slots a, b and c, saved tools for
  // a and c and a pick for b end as a, b, c. A tool outside the slots has index -1 and comes
  // first.
  return [...tools, ...picked].sort((one, other) => slots.indexOf(one.stepId) - slots.indexOf(other.stepId))
}

/**
 * Keeps the order of `tools`, not that of `steps`.
 */
function toolsAmong(steps: readonly Step[], tools: readonly StepTool[]): readonly StepTool[] {
  return tools.filter(({ stepId }) => steps.some(({ id }) => id === stepId))
}
