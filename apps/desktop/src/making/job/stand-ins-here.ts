import { statSync } from 'node:fs'
import { join } from 'node:path'
import { standInUsesOnwards, withStandIns } from '@vellora/examples/example-recipes.ts'
import type { LackingTools, StandInUse } from '@vellora/records/addons/routing/stand-in-making.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import type { CostTool } from '@vellora/records/costs/cost-tools.ts'
import { isOwed } from '@vellora/records/making/step-orders.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { readJournal } from '../../runner/journal-file.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import { describeFailure } from '../../session/describe-failure.ts'
import type { PostJob } from './making-dependencies.ts'
import { pickUpOkOf } from './pick-up-ok.ts'

/**
 * Puts a free Stand-in in the place of each step whose tool is not here, or was not here at the pick-up. The steps that
 * are `finished` stay as they were made, and one that has something paid for to collect waits for its tool's sign-in.
 */
export async function standInsHere(
  { post, deps }: Pick<PostJob, 'post' | 'deps'>,
  recipe: Recipe,
  notConnected: readonly CostTool[],
  finished: readonly string[],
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

  const lacking = await deps
    .lacking?.()
    .catch(none('what this Computer lacks could not be worked out, so no Stand-in is used for that'))
  const folder = join(deps.postsFolder, post.postId)
  const { standIns: accepted = {} } = await pickUpOkOf(deps.postsFolder, post).catch(
    none("what its pick up OK'd could not be read, so its steps are made as this Computer finds them"),
  )
  const signedOut = notConnected.map(tool => [tool, { kind: 'not_signed_in' }] as const)
  // `lacking` is spread last, so its reason replaces `not_signed_in` for the same tool. That
  // matters below, because only a step with the reason `not_signed_in` can be held back to
  // collect.
  const missing: LackingTools = { ...Object.fromEntries(signedOut), ...lacking }

  // The time in milliseconds at which a finished step's file was last changed. A step that is not
  // finished, or whose file is gone, counts as 0.
  const madeAt = (stepId: string, path: string) =>
    finished.includes(stepId)
      ? (statSync(inPostFolder(folder, path), { throwIfNoEntry: false })?.mtimeMs ?? 0)
      : 0
  const journal = await readJournal(folder).catch(() => undefined)
  const isToCollect = ({ stepId, tool, why }: StandInUse) => {
    const entry = ownValue(journal?.steps, stepId)
    const isGivenUp = Object.hasOwn(accepted, stepId) || post.orderAgain === stepId
    return why.kind === 'not_signed_in' && !isGivenUp && entry !== undefined && isOwed(entry, tool)
  }
  const uses = standInUsesOnwards(recipe, tools, madeAt, { lacking: missing, accepted }).filter(
    use => !isToCollect(use),
  )
  for (const { tool, toolName, stepName, standInName, why } of uses) {
    log(
      Object.hasOwn(missing, tool)
        ? `${toolName} is not here (${why.kind}), so ${stepName} is made with ${standInName}.`
        : `${stepName} was OK'd at pick up to be made with ${standInName}, or is made with it already, so it is, though ${toolName} is here now.`,
    )
  }
  return { recipe: withStandIns(recipe, uses), uses }
}
