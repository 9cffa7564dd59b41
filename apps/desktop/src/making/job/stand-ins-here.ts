import { join } from 'node:path'
import { withStandIns } from '@vellora/examples/example-recipes.ts'
import {
  type LackingTools,
  type StandInUse,
  standInUses,
} from '@vellora/records/addons/routing/stand-in-making.ts'
import type { CostTool } from '@vellora/records/costs/cost-tools.ts'
import { isStepFinished } from '@vellora/records/making/journal/step-journal.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { readJournal } from '../../runner/run/journal-file.ts'
import { exists, inPostFolder } from '../../runner/run/run-step.ts'
import { describeFailure } from '../../session/describe-failure.ts'
import type { PostJob } from './making-dependencies.ts'
import { pickUpOkOf } from './pick-up-ok.ts'

/** Puts a free Stand-in in the place of each step whose tool is not here, or was not here at the pick-up. */
export async function standInsHere(
  { post, deps }: Pick<PostJob, 'post' | 'deps'>,
  recipe: Recipe,
  notConnected: readonly CostTool[],
): Promise<{ readonly recipe: Recipe; readonly uses: readonly StandInUse[] }> {
  const tools = post.recipe?.tools
  if (!tools?.length) return { recipe, uses: [] }
  const log = (line: string) => deps.log(`Post ${post.postId}: ${line}`)
  const none =
    (what: string) =>
    (error: unknown): Record<string, never> => {
      log(`${what}: ${describeFailure(error)}`)
      return {}
    }

  const folder = join(deps.postsFolder, post.postId)
  const lacking = await deps
    .lacking?.()
    .catch(none('what this Computer lacks could not be worked out, so no Stand-in is used for that'))
  const { standIns = {} } = await pickUpOkOf(folder, post.pickedUpAt).catch(
    none("what its pick up OK'd could not be read, so its steps are made as this Computer finds them"),
  )
  const signedOut = notConnected.map(tool => [tool, { kind: 'not_signed_in' }] as const)
  const missing: LackingTools = { ...Object.fromEntries(signedOut), ...lacking }

  const uses = await withoutMade(standInUses(recipe.steps, tools, missing, standIns), recipe, folder)
  for (const { tool, toolName, stepName, standInName, why } of uses) {
    log(
      Object.hasOwn(missing, tool)
        ? `${toolName} is not here (${why.kind}), so ${stepName} is made with ${standInName}.`
        : `${stepName} was OK'd at pick up to be made with ${standInName}, so it is, though ${toolName} is here now.`,
    )
  }
  return { recipe: withStandIns(recipe, uses), uses }
}

/**
 * Leaves out the Stand-ins of steps whose own tool has made them. One that writes another file would be made, and with
 * it all that was paid for after that step, a second time.
 */
async function withoutMade(
  uses: readonly StandInUse[],
  recipe: Recipe,
  folder: string,
): Promise<readonly StandInUse[]> {
  const journal = await readJournal(folder).catch(() => undefined)
  const writesOf = ({ steps }: Recipe, stepId: string) => steps.find(({ id }) => id === stepId)?.writes ?? ''
  const areMade = await Promise.all(
    uses.map(async use => {
      const own = writesOf(recipe, use.stepId)
      if (own === writesOf(withStandIns(recipe, [use]), use.stepId)) return false
      return isStepFinished(journal?.steps[use.stepId], await exists(inPostFolder(folder, own)))
    }),
  )
  return uses.filter((_, place) => !areMade[place])
}
