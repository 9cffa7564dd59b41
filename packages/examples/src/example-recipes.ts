import { madeWith, RECIPE_SLOTS } from '@vellora/records/addons/routing/recipe-slots.ts'
import {
  type LackingTools,
  type PickUpStandIns,
  type StandInUse,
  standInUses,
} from '@vellora/records/addons/routing/stand-in-making.ts'
import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import { swipePicturesCount } from '@vellora/records/compositions/pictures/swipe-pictures.ts'
import { clamp } from '@vellora/records/core/clamp.ts'
import type { ClipRules } from '@vellora/records/footage/lyric/lyric-parts.ts'
import type { SavedStep } from '@vellora/records/making/step-results.ts'
import { EXAMPLE_SECONDS } from '@vellora/records/planning/card-wishes.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import type { Recipe, Step } from '@vellora/records/recipes/recipe.ts'
import type { ExampleProject, SampleFileReader } from './example-project.ts'
import { footageLineRecipe } from './footage-line/footage-line-recipe.ts'
import { kineticRecipe } from './kinetic/kinetic-recipe.ts'
import { launchFilmRecipe } from './launch-film/launch-film-recipe.ts'
import { lyricMotionRecipe } from './lyric-motion/lyric-motion-recipe.ts'
import { PRODUCT_NOT_DESCRIBED } from './motion-promo/motion-promo-prompts.ts'
import { motionPromoRecipe } from './motion-promo/motion-promo-recipe.ts'
import { quotePictureRecipe } from './quote-picture/quote-picture-recipe.ts'
import { MAKERS, movedStep, replaceStep } from './step-makers.ts'
import { storyRecipe } from './story/story-recipe.ts'
import { storybookRecipe } from './storybook/storybook-recipe.ts'
import { swipePicturesRecipe } from './swipe-pictures/swipe-pictures-recipe.ts'
import { talkingRecipe } from './talking/talking-recipe.ts'

type RecipeMaker = (project: ExampleProject, files: SampleFileReader) => Recipe

const RECIPES: Readonly<Record<ExampleId, RecipeMaker>> = {
  storybook: (_project, files) => storybookRecipe(files),
  lyric_motion: project => lyricMotionRecipe(clipFor('lyric_motion', project)),
  motion_promo: ({ name, goal }) => motionPromoRecipe({ name, about: goal.trim() || PRODUCT_NOT_DESCRIBED }),
  quote_picture: project => quotePictureRecipe(project),
  swipe_pictures: project =>
    swipePicturesRecipe({ about: project, pictures: swipePicturesCount(project.pictures) }),
  story: project =>
    storyRecipe({ about: project, kind: project.storyKind, seconds: secondsFor('story', project) }),
  kinetic: (project, files) => kineticRecipe(files, { about: project }),
  launch_film: project => launchFilmRecipe({ about: project }),
  talking: (project, files) => talkingRecipe(files, { about: project, colours: project.colours }),
  footage_line: ({ name, goal, brief, ...project }) =>
    footageLineRecipe({ name, goal, ...(brief && { brief }) }, clipFor('footage_line', project)),
}

type Lasting = Pick<ExampleProject, 'seconds'>

/** The length that is wanted, or the nearest one that the Example's Posts can have. */
function secondsFor(example: ExampleId, { seconds }: Lasting): number | undefined {
  const lengths = EXAMPLE_SECONDS[example]
  return seconds && lengths && clamp(seconds, lengths.min, lengths.max)
}

/** A part of a song is rarely as long as is wanted, so it may be a little off, but no longer than the Checks let it be. */
function clipFor(example: ExampleId, project: Lasting): { readonly clip?: ClipRules } {
  const seconds = secondsFor(example, project)
  if (!seconds) return {}
  const off = Math.round(seconds / 4)
  const most = EXAMPLE_SECONDS[example]?.max ?? seconds
  return { clip: { minSeconds: seconds - off, maxSeconds: Math.min(seconds + off, most) } }
}

/** The Recipe that a Pipeline starts with when it is made from an Example. */
export function exampleRecipe(example: ExampleId, project: ExampleProject, files: SampleFileReader): Recipe {
  return RECIPES[example](project, files)
}

/** An Example's Recipe, its steps made with the tools that were chosen for them. */
export function recipeWithTools(
  example: ExampleId,
  project: ExampleProject,
  files: SampleFileReader,
  tools: readonly Pick<StepTool, 'stepId' | 'tool' | 'need'>[],
): Recipe {
  const base = exampleRecipe(example, project, files)
  return tools.reduce((recipe, chosen) => {
    const slot = RECIPE_SLOTS[example].find(({ stepId }) => stepId === chosen.stepId)
    return slot ? withTool(recipe, base, example, slot.stepId, madeWith(slot, chosen)) : recipe
  }, base)
}

/**
 * Makes one step of an Example's Recipe with another tool. The step is made from the Example's own one in `base`, so
 * that a tool may be changed any number of times.
 */
export function withTool(
  recipe: Recipe,
  base: Recipe,
  example: ExampleId,
  stepId: string,
  tool: string,
): Recipe {
  const slot = RECIPE_SLOTS[example].find(known => known.stepId === stepId)
  const own = base.steps.find(({ id }) => id === stepId)
  if (!slot || !own) return recipe
  const maker = tool === slot.own ? undefined : MAKERS.get(`${slot.step}:${tool}`)
  const made = maker?.(own) ?? own
  const now = recipe.steps.find(({ id }) => id === stepId)
  // It may read with another voice than the Example's.
  if (now?.kind === 'built_in' && now.settings.action === made.settings.action) return recipe
  const step = movedStep(made, base.steps, recipe.steps)
  return { ...recipe, steps: replaceStep(recipe.steps, step) }
}

/**
 * The steps of a half-made Recipe that their Stand-ins make. A made step stays with what made it, as far as its output
 * tells: with anything else, all that was made and bought after it would be made again. `madeAt` gives 0 for an output
 * that is not made; of two, the later one counts, since a step that was made again may leave its first.
 */
export function standInUsesOnwards(
  recipe: Recipe,
  tools: readonly StepTool[],
  madeAt: (stepId: string, path: string) => number,
  { lacking = {}, accepted }: { readonly lacking?: LackingTools; readonly accepted?: PickUpStandIns } = {},
): readonly StandInUse[] {
  const wanted = standInUses(recipe.steps, tools, lacking, accepted)
  const any = Object.fromEntries(recipe.steps.map(({ id }) => [id, { kind: 'not_signed_in' }] as const))
  return standInUses(recipe.steps, tools, {}, any).flatMap(use => {
    const { stepId } = use
    const [byTool = 0, byStandIn = 0] = [recipe, withStandIns(recipe, [use])].map(({ steps }) => {
      const step = steps.find(({ id }) => id === stepId)
      return step ? madeAt(stepId, step.writes) : 0
    })
    const now = wanted.find(other => other.stepId === stepId)
    if (byTool === byStandIn) return now ?? []
    return byStandIn > byTool ? (now ?? use) : []
  })
}

/** A Recipe's steps, those whose results are kept online as they were made: with their tool, or with a Stand-in. */
export function stepsAsSaved(
  steps: readonly Step[],
  tools: readonly StepTool[],
  saved: readonly Pick<SavedStep, 'step' | 'files'>[],
): readonly Step[] {
  const madeAt = (stepId: string, path: string) =>
    saved.some(({ step, files }) => step === stepId && files.some(file => file.path === path)) ? 1 : 0
  return withStandIns({ steps }, standInUsesOnwards({ steps }, tools, madeAt)).steps
}

/** A Recipe as this Computer can make it: the steps whose tool it lacks are made by their Stand-ins. */
export function withStandIns(
  recipe: Recipe,
  uses: readonly Pick<StandInUse, 'stepId' | 'step' | 'standIn'>[],
): Recipe {
  const steps = uses.reduce((current, { stepId, step: area, standIn }) => {
    const step = current.find(({ id }) => id === stepId)
    const maker = MAKERS.get(`${area}:${standIn}`)
    return step && maker ? replaceStep(current, maker(step)) : current
  }, recipe.steps)
  return { ...recipe, steps }
}
