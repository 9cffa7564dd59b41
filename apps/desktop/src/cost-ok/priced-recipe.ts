import { withStandIns } from '@vellora/examples/example-recipes.ts'
import { slotsOf } from '@vellora/records/addons/routing/recipe-slots.ts'
import { toolRows } from '@vellora/records/addons/routing/recipe-tools.ts'
import {
  type LackingTools,
  type PickUpStandIns,
  pickUpStandInsOf,
  standInUses,
} from '@vellora/records/addons/routing/stand-in-making.ts'
import { DEFAULT_FIX_CAP, type FixCap } from '@vellora/records/checks/fixes/fix-cap.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { type Language, spokenIn } from '@vellora/records/core/words.ts'
import type { StandInNote } from '@vellora/records/costs/cost-ok.ts'
import { type CreditCaps, DEFAULT_CREDIT_CAPS } from '@vellora/records/costs/cost-tools.ts'
import { paidStepsOf } from '@vellora/records/costs/paid-steps.ts'
import type { SavedRecipeVersion } from '@vellora/records/pipelines/recipe/recipe-versions.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { CostOkError } from '../session/cost-ok-error.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'

type Limits = { readonly creditCaps: CreditCaps; readonly fixCap: FixCap }
type SavedRecipe = Pick<SavedRecipeVersion, 'steps' | 'example' | 'tools'>

/** A Pipeline's Recipe as this Computer would make it now, with the limits that its prices depend on. */
export type PricedRecipe = Limits & {
  readonly steps: readonly Step[]
  /** The names of the steps that cost nothing. */
  readonly free: readonly string[]
  readonly standIns: readonly StandInNote[]
  readonly standInsToKeep: PickUpStandIns
}

export type PricedRecipeDeps = {
  /** Null while the Pipeline has no Recipe. */
  readonly recipeOf: (pageId: string, pipelineId: string) => Promise<SavedRecipe | null>
  /** Without it the default limits hold. */
  readonly limitsOf?: (pageId: string, pipelineId: string) => Promise<Limits>
  readonly lackingOf?: () => Promise<LackingTools>
  readonly language?: Language
}

const DEFAULT_LIMITS: Limits = { creditCaps: DEFAULT_CREDIT_CAPS, fixCap: DEFAULT_FIX_CAP }

export async function readPricedRecipe(
  { recipeOf, limitsOf, lackingOf, language = 'en' }: PricedRecipeDeps,
  pageId: string,
  pipelineId: string,
): Promise<PricedRecipe> {
  const [{ creditCaps, fixCap } = DEFAULT_LIMITS, saved] = await Promise.all([
    limitsOf?.(pageId, pipelineId).catch(unread('Credit caps')),
    recipeOf(pageId, pipelineId).catch(unread('Recipe')),
  ])
  if (!saved) {
    throw new CostOkError(
      'This Pipeline has no Recipe yet, so there is nothing to make. Start its Recipe on the Recipe tab first.',
      false,
    )
  }
  const { example, tools } = saved
  if (!tools?.length)
    return { creditCaps, fixCap, steps: saved.steps, free: [], standIns: [], standInsToKeep: {} }

  const lacking = (await lackingOf?.()) ?? {}
  return spokenIn(language, () => {
    const uses = standInUses(saved.steps, tools, lacking)
    const { steps } = withStandIns(saved, uses)
    const costsNothing = (key: string) =>
      !slotsOf(example).some(({ stepId }) => stepId === key) ||
      steps.some(step => step.id === key && paidStepsOf([step]).length === 0)
    return {
      creditCaps,
      fixCap,
      steps,
      free: toolRows(example, tools)
        .filter(({ key }) => costsNothing(key))
        .map(({ name }) => name),
      standIns: uses.map(({ stepId, stepName, receipt }) => ({ stepId, stepName, ...receipt })),
      standInsToKeep: pickUpStandInsOf(uses),
    }
  })
}

function unread(what: string) {
  return (error: unknown): never => {
    if (!(error instanceof LibraryCacheError)) throw error
    throw new CostOkError(
      sentence(
        "Vellora could not read this Pipeline's {what}, so it cannot say what making the Post may cost. {why}",
        { what: asSentence(what), why: asSentence(error.wording) },
      ),
      error.tryAgainHelps,
    )
  }
}
